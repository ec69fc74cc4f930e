/** Words and numbers that the phone app's second entrance understands. */

export enum AdRequestType {
  Interstitial = 0,
  Rewarded = 1,
}

/** What happened to an ad that covers the screen. */
export enum FullScreenActionType {
  Default = 0,
  AdClicked = 1,
  AdDismissedFullScreenContent = 2,
  AdFailedToShowFullScreenContent = 3,
  AdImpression = 4,
  AdShowedFullScreenContent = 5,
}

/** Where a crash on trial happens: in the app's managed code, in its native one, or as an app that hangs. */
export enum CrashType {
  MANAGED = 0,
  NATIVE = 1,
  ANR = 2,
}

export enum ThirdExtendActionType {
  ACTION_GET_SKU_DETAILS_LIST = "ACTION_GET_SKU_DETAILS_LIST",
}

/** What an event for the trackers is about. */
export enum GATrackType {
  TRACK = "TRACK",
  GAME = "GAME",
  COIN = "COIN",
  PAY = "PAY",
  LOGIN = "LOGIN",
  PUSH = "PUSH",
  ADBOX = "ADBOX",
  SDK = "SDK",
  PREFORMANCE = "PREFORMANCE",
  ABTEST = "ABTEST",
  PROFILE = "PROFILE",
}
