import { Log } from "#scripts/client_core/reports/log";
import { NativeCall } from "./native_call";

const TYPE = "com.SDKAdapter.Interface";

/** Gets 0 and what the host says, or -1 and why it failed. */
export type AdapterCallback = (code: 0 | -1, data: string) => void;

/** A record, a text or nothing travels; whatever follows is the callback. */
// biome-ignore lint/suspicious/noExplicitAny: each operation has a value and a callback of its own
type Operation = (value?: any, callback?: any) => void;

interface HostMethod {
  /** The operation's name, when left out. */
  method?: string;
  /** The host method takes one text only, or never answers. */
  way?: "single" | "silent";
  /** What of the answer the callback gets, in place of code and data. */
  answer?: "data" | "integer";
  /** What travels when there is nothing to tell. */
  blank?: string;
}

/** Operations whose host method has their name, takes a text and a way to answer, and tells a code and data. */
const PLAIN = [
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

const SPECIAL = {
  InitSDK: { method: "InitWithUnity" },
  CheckNotifyAuthorization: { answer: "integer" },
  JumpToSystemSetting: { answer: "integer" },
  RegistLocalNotice: { answer: "data" },
  GetClientId: { method: "GetClientIdInt", answer: "integer" },
  GetClientIdString: { answer: "data" },
  GetDeviceId: { answer: "data" },
  GetPresetProperties: { answer: "data" },
  GetTDDistinctId: { answer: "data" },
  GetFirebaseToken: { answer: "data" },
  AgreePrivacy: { way: "single" },
  SetUserId: { way: "single" },
  GATrack: { way: "single" },
  TATrack: { way: "single" },
  GAProfileTrack: { way: "single" },
  SetGameId: { way: "single" },
  CalibrateTime: {},
  LoginByToken: { method: "GetLoginByToken" },
  UpdateServer: { way: "single" },
  SetSDKInfo: { way: "single" },
  SurveyUserInfo: { way: "single" },
  RefreshSurveyInfo: { way: "single" },
  CopyToClipboard: { way: "single" },
  SetAIHelpUserInfo: { way: "silent" },
  ResetAIHelpUserInfo: { way: "silent" },
  ShowAIHelp: { way: "silent" },
  Exit: { method: "ExitGame" },
  ThirdExtend: { method: "thirdExtend" },
  GetBuglyAppId: { method: "InitBugly" },
  initAd: { method: "InitAd", blank: "" },
  loadAd: { method: "LoadAd" },
  showAd: { method: "ShowAd" },
  openAdInspector: { method: "OpenInspector", way: "silent", blank: "" },
  setAdFullScreenCallback: { method: "SetAdFullScreenCallback" },
  logAFEvent: { method: "LogAFEvent" },
  testCrash: { method: "TestCrash" },
  nicaiEncode: { method: "NicaiEncode" },
  openAppsStore: { method: "OpenAppsStore" },
  getDeviceInfo: { method: "GetDeviceInfo", blank: "" },
  getAfUid: { method: "GetAFUid", blank: "" },
  showToast: { way: "silent" },
} satisfies Record<string, HostMethod>;

type Name = (typeof PLAIN)[number] | keyof typeof SPECIAL;

function textOf(value: unknown, blank = " ") {
  if (value === undefined || value === null) return blank;
  return typeof value === "object" ? JSON.stringify(value) : String(value);
}

function makeOperation(name: string, { method = name, way, answer, blank }: HostMethod = {}): Operation {
  return (...args) => {
    const callback = args.find((arg) => typeof arg === "function");
    const text = textOf(
      args.find((arg) => typeof arg !== "function"),
      blank,
    );
    if (way === "silent") return NativeCall.callStaticMethod(TYPE, method, text);
    const tell = (code: 0 | -1, data: string) => {
      // Not the data: it may be what opens an account.
      if (code === 0) Log.d(TYPE, method, "success->");
      else Log.e(TYPE, method, "fail->", data);
      if (answer === "integer") callback?.(Number.parseInt(data, 10));
      else if (answer === "data") callback?.(data);
      else callback?.(code, data);
    };
    const call = way === "single" ? "execSingle" : "exec";
    NativeCall[call](
      TYPE,
      method,
      text,
      (data) => tell(0, data),
      (data) => tell(-1, data),
    );
  };
}

const methods: Record<string, HostMethod | undefined> = SPECIAL;
const names = [...PLAIN, ...Object.keys(SPECIAL)];

/** The second entrance of the phone app: customer service, trackers, notices, and logins of other editions. */
export const SDKAdapter = {
  ...(Object.fromEntries(names.map((name) => [name, makeOperation(name, methods[name])])) as Record<
    Name,
    Operation
  >),
  LoginOut: (cleanSdk: boolean, sdkName = "", callback?: AdapterCallback) =>
    makeOperation("LoginOut", { way: "single" })({ cleanSdk, sdkName }, callback),
  LoginOutThirdAuth: (sdkName: string) => makeOperation("LoginOut")({ sdkName }),
};
