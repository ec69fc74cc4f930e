/** Type of an ad, by the number that the phone app understands. */

export enum AdRequestType {
  Interstitial = 0,
  Rewarded = 1,
}

/** Events of a full-screen ad. */
export enum FullScreenActionType {
  Default = 0,
  AdClicked = 1,
  AdDismissedFullScreenContent = 2,
  AdFailedToShowFullScreenContent = 3,
  AdImpression = 4,
  AdShowedFullScreenContent = 5,
}

/**
 * Where a test crash happens: in the app's managed code, in its native code, or as an app that stops
 * responding.
 */
export enum CrashType {
  MANAGED = 0,
  NATIVE = 1,
  ANR = 2,
}

export enum ThirdExtendActionType {
  ACTION_GET_SKU_DETAILS_LIST = "ACTION_GET_SKU_DETAILS_LIST",
}

/** Subject of an analytics event. */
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
