import { Log } from "#scripts/client_core/reports/log";
import { NativeCall } from "./native_call";

const ADAPTER_CLASS = "com.SDKAdapter.Interface";

/** Called with 0 and the phone app's response, or with -1 and the reason of the failure. */
export type AdapterCallback = (code: 0 | -1, data: string) => void;

/** Sends an object, a string or nothing. The first function among the arguments is the callback. */
// biome-ignore lint/suspicious/noExplicitAny: each operation has its own value and callback
type Operation = (value?: any, callback?: any) => void;

/** Returns the handlers for the success and failure of a call to the phone app. */
function createHandlers(method: string, callback?: AdapterCallback) {
  const success = (data: string) => {
    // Don't log the data: it may contain credentials.
    Log.d(ADAPTER_CLASS, method, "success->");
    callback?.(0, data);
  };
  const fail = (data: string) => {
    Log.e(ADAPTER_CLASS, method, "fail->", data);
    callback?.(-1, data);
  };
  return [success, fail] as const;
}

/** Ways to call the app. */
const callMethods = {
  /** Calls a method of the phone app with the text and a key for its response. */
  CallInterfaceFunction(method: string, text: string, callback?: AdapterCallback) {
    NativeCall.exec(ADAPTER_CLASS, method, text, ...createHandlers(method, callback));
  },
  /** Calls a method of the phone app with nothing but the text. */
  CallInterfaceSingle(method: string, text: string, callback?: AdapterCallback) {
    NativeCall.execSingle(ADAPTER_CLASS, method, text, ...createHandlers(method, callback));
  },
  /** Calls a method of the phone app that never responds. */
  CallStaticMethodVoid(method: string, text: string) {
    NativeCall.callStaticMethod(ADAPTER_CLASS, method, text);
  },
};

interface HostMethod {
  /** Name of the method in the phone app. Default: the operation's name. */
  method?: string;
  callKind?: keyof typeof callMethods;
  /** Part of the response to pass to the callback, instead of code and data. */
  responsePart?: "data" | "integer";
  /** Text to send if the caller passes no value. */
  defaultText?: string;
}

/**
 * Operations whose method in the phone app has the same name, takes a string and a key for its response, and
 * returns a code and data.
 */
const PLAIN_OPERATIONS = [
  "PushUserIdOnLoginSuccess",
  "ReceiveRemoteNoteInfo",
  "RemoveOneLocalNotification",
  "RemoveAllLocalNotification",
  "ReceiveLocalNoteInfo",
  "SetYidunUIPrivacyURLString",
  "IsWxAppInstalled",
  "SetCommonProperties",
  "GetLoginLastType",
  "LoginBySns",
  "GetSnsInfo",
  "GetLoginData",
  "CheckIdentity",
  "GetServer",
  "LoginByType",
  "BindAccount",
  "CheckPhoneReg",
  "GetPhoneLoginVerify",
  "GetPhoneBindVerify",
  "BindAndLoginWithPhone",
  "BindPhone",
  "LoginWithPhone",
  "LoginByPwd",
  "Survey",
  "SurveyUpdate",
  "EasySurvey",
  "GetSurveyInfo",
  "GetPayTypes",
  "Pay",
  "CopyFromClipboard",
  "InitThirdSDK",
] as const;

const SPECIAL_OPERATIONS = {
  InitSDK: { method: "InitWithUnity" },
  CheckNotifyAuthorization: { responsePart: "integer" },
  JumpToSystemSetting: { responsePart: "integer" },
  RegistLocalNotice: { responsePart: "data" },
  GetClientId: { method: "GetClientIdInt", responsePart: "integer" },
  GetClientIdString: { responsePart: "data" },
  GetDeviceId: { responsePart: "data" },
  GetPresetProperties: { responsePart: "data" },
  GetTDDistinctId: { responsePart: "data" },
  GetFirebaseToken: { responsePart: "data" },
  AgreePrivacy: { callKind: "CallInterfaceSingle" },
  SetUserId: { callKind: "CallInterfaceSingle" },
  GATrack: { callKind: "CallInterfaceSingle" },
  TATrack: { callKind: "CallInterfaceSingle" },
  GAProfileTrack: { callKind: "CallInterfaceSingle" },
  SetGameId: { callKind: "CallInterfaceSingle" },
  CalibrateTime: {},
  LoginByToken: { method: "GetLoginByToken" },
  UpdateServer: { callKind: "CallInterfaceSingle" },
  SetSDKInfo: { callKind: "CallInterfaceSingle" },
  SurveyUserInfo: { callKind: "CallInterfaceSingle" },
  RefreshSurveyInfo: { callKind: "CallInterfaceSingle" },
  CopyToClipboard: { callKind: "CallInterfaceSingle" },
  SetAIHelpUserInfo: { callKind: "CallStaticMethodVoid" },
  ResetAIHelpUserInfo: { callKind: "CallStaticMethodVoid" },
  ShowAIHelp: { callKind: "CallStaticMethodVoid" },
  Exit: { method: "ExitGame" },
  ThirdExtend: { method: "thirdExtend" },
  GetBuglyAppId: { method: "InitBugly" },
  initAd: { method: "InitAd", defaultText: "" },
  loadAd: { method: "LoadAd" },
  showAd: { method: "ShowAd" },
  openAdInspector: { method: "OpenInspector", callKind: "CallStaticMethodVoid", defaultText: "" },
  setAdFullScreenCallback: { method: "SetAdFullScreenCallback" },
  logAFEvent: { method: "LogAFEvent" },
  testCrash: { method: "TestCrash" },
  nicaiEncode: { method: "NicaiEncode" },
  openAppsStore: { method: "OpenAppsStore" },
  getDeviceInfo: { method: "GetDeviceInfo", defaultText: "" },
  getAfUid: { method: "GetAFUid", defaultText: "" },
} satisfies Record<string, HostMethod>;

type Name = (typeof PLAIN_OPERATIONS)[number] | keyof typeof SPECIAL_OPERATIONS;

function toText(value: unknown, defaultText = " ") {
  if (value === undefined || value === null) return defaultText;
  return typeof value === "object" ? JSON.stringify(value) : String(value);
}

function createOperation(name: string, host: HostMethod = {}): Operation {
  const { method = name, callKind = "CallInterfaceFunction", responsePart, defaultText } = host;
  return (...args) => {
    const callback = args.find((arg) => typeof arg === "function");
    const value = args.find((arg) => typeof arg !== "function");
    callMethods[callKind](method, toText(value, defaultText), (code, data) => {
      if (responsePart === "integer") callback?.(Number.parseInt(data, 10));
      else if (responsePart === "data") callback?.(data);
      else callback?.(code, data);
    });
  };
}

const specialOperations: Record<string, HostMethod | undefined> = SPECIAL_OPERATIONS;
const operationNames = [...PLAIN_OPERATIONS, ...Object.keys(SPECIAL_OPERATIONS)];

/**
 * Second interface of the phone app, for customer service, analytics, ads, payments, notifications and
 * logins.
 */
export const SDKAdapter = {
  ...callMethods,
  ...(Object.fromEntries(
    operationNames.map((name) => [name, createOperation(name, specialOperations[name])]),
  ) as Record<Name, Operation>),
  LoginOut: (cleanSdk: boolean, sdkName = "", callback?: AdapterCallback) =>
    createOperation("LoginOut", { callKind: "CallInterfaceSingle" })({ cleanSdk, sdkName }, callback),
  LoginOutThirdAuth: (sdkName: string) => createOperation("LoginOut")({ sdkName }),

  // Steps that this app doesn't need
  Init() {},
  Dispose() {},
  OnSDKCallBack() {},
  TestIsRePackage: () => true,
  IsSDKExist: () => false,
};
