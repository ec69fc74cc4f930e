import { core } from "#scripts/client_core/modules/core_module";
import { type AdapterCallback, SDKAdapter } from "./sdk_adapter";
import { type AdRequestType, type CrashType, type GATrackType, ThirdExtendActionType } from "./sdk_define";

/** An event for the analytics services, with any values that belong to it. */
interface TrackedEvent {
  eventType: GATrackType;
  [value: string]: unknown;
}

/** Whether a required argument is given. A call without one can't work, so it isn't made. */
const isGiven = (value: unknown) => value !== undefined && value !== null && value !== "";

/**
 * Wraps operations of the adapter, so that they are only called if the first `requiredCount` arguments are
 * given.
 */
function guardOperations<Name extends keyof typeof SDKAdapter>(requiredCount: number, ...names: Name[]) {
  const guard = (name: Name) => {
    const operation = SDKAdapter[name] as (...args: unknown[]) => void;
    return (...args: unknown[]) => {
      const required = Array.from({ length: requiredCount }, (_, index) => args[index]);
      if (required.every(isGiven)) operation(...args);
    };
  };
  return Object.fromEntries(names.map((name) => [name, guard(name)])) as Pick<typeof SDKAdapter, Name>;
}

const withoutRequired = guardOperations(
  0,
  "InitSDK",
  "LoginOut",
  "LoginOutThirdAuth",
  "CopyFromClipboard",
  "CopyToClipboard",
  "AgreePrivacy",
  "CalibrateTime",
  "PushUserIdOnLoginSuccess",
  "ReceiveRemoteNoteInfo",
  "ReceiveLocalNoteInfo",
  "RemoveAllLocalNotification",
  "RefreshSurveyInfo",
  "SetAIHelpUserInfo",
  "ResetAIHelpUserInfo",
  "ShowAIHelp",
  "SetCommonProperties",
  "initAd",
  "openAdInspector",
  "logAFEvent",
  "nicaiEncode",
  "getDeviceInfo",
  "getAfUid",
);

const withOneRequired = guardOperations(
  1,
  "SetSDKInfo",
  "GetClientId",
  "GetClientIdString",
  "IsWxAppInstalled",
  "TATrack",
  "GAProfileTrack",
  "GetTDDistinctId",
  "GetLoginData",
  "GetLoginLastType",
  "SetYidunUIPrivacyURLString",
  "CheckNotifyAuthorization",
  "JumpToSystemSetting",
  "SurveyUserInfo",
  "EasySurvey",
  "GetSurveyInfo",
  "GetDeviceId",
  "GetPresetProperties",
  "GetFirebaseToken",
  "SetUserId",
  "SetGameId",
  "UpdateServer",
  "RemoveOneLocalNotification",
);

const withTwoRequired = guardOperations(
  2,
  "BindPhone",
  "BindAccount",
  "GetSnsInfo",
  "LoginWithPhone",
  "LoginByPwd",
  "BindAndLoginWithPhone",
  "GetPayTypes",
  "Pay",
  "RegistLocalNotice",
  "Survey",
  "SurveyUpdate",
  "CheckIdentity",
  "LoginByType",
  "LoginByToken",
  "LoginBySns",
  "CheckPhoneReg",
  "GetPhoneLoginVerify",
  "GetPhoneBindVerify",
);

// `API` offers these operations under other names.
const { SetUserId: GASetUserId, ...unrenamedWithOne } = withOneRequired;
const { GetPhoneLoginVerify, GetPhoneBindVerify, ...unrenamedWithTwo } = withTwoRequired;

/** The phone app's second interface. The game only uses its customer service. */
const API = {
  ...withoutRequired,
  ...unrenamedWithOne,
  ...unrenamedWithTwo,
  GASetUserId,
  GetPhoneVerify: GetPhoneLoginVerify,
  GetPhoneBindVerifyCode: GetPhoneBindVerify,
  opensAppsStore: SDKAdapter.openAppsStore,

  GATrack(event?: TrackedEvent) {
    if (event) SDKAdapter.GATrack(event);
  },
  testCrash(type: CrashType, callback?: AdapterCallback) {
    SDKAdapter.testCrash(type, callback);
  },
  ExitGame(text: string, callback?: AdapterCallback) {
    if (callback) SDKAdapter.Exit(text, callback);
  },
  GetServer(callback?: AdapterCallback) {
    if (callback) SDKAdapter.GetServer("", callback);
  },
  GetSkuDetailsList(callback?: AdapterCallback) {
    if (callback)
      SDKAdapter.ThirdExtend({ action: ThirdExtendActionType.ACTION_GET_SKU_DETAILS_LIST }, callback);
  },
  UploadUser(pointValue: number, combatValue: number, callback?: AdapterCallback) {
    SDKAdapter.ThirdExtend({ action: "oppoInfo", pointValue, combatValue }, callback);
  },
  loadAd(type: AdRequestType, unit_id: string, callback?: AdapterCallback) {
    SDKAdapter.loadAd({ type, unit_id }, callback);
  },
  showAd(type: AdRequestType, callback?: AdapterCallback) {
    SDKAdapter.showAd({ type }, callback);
  },
  setAdFullScreenCallback(type: AdRequestType, callback?: AdapterCallback) {
    SDKAdapter.setAdFullScreenCallback({ type }, callback);
  },
  showToast(text: string) {
    SDKAdapter.CallStaticMethodVoid("showToast", text);
  },
  /** Does nothing, because players rate the game on the store's page. */
  ReviewInApp() {},
};

export const MinigameSDK = { API };

core.setModule("MinigameSDK", MinigameSDK);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    MinigameSDK: typeof MinigameSDK;
  }
}
