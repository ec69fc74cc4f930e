import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { RealNameInfo, RealNameResult } from "./real_name";
import type { LoginData } from "./user_info";

/** Events of the account and the phone app, such as login, logout and payment. */
@regEvent("SDKEvent")
class SDKEvent {
  NATIVE_SDK_LOGIN_SUCCESS: EventName<[login?: LoginData]>;
  NATIVE_SDK_LOGIN_FAIL: EventName<[result: unknown]>;
  NATIVE_AUTHENTICATE_SUCCESS: EventName<[result: RealNameResult]>;
  NATIVE_AUTHENTICATE_FAIL: EventName<[result: RealNameResult]>;
  NATIVE_REAUTHENTICATE_SUCCESS: EventName<[result: RealNameResult]>;
  NATIVE_REAUTHENTICATE_FAIL: EventName<[result: RealNameResult]>;
  SKIP_AUTHENTICATE: EventName<[text: ""]>;
  ONFRESH_SURVEY_INFO: EventName<[info: RealNameInfo]>;
  BIND_PHONE_INFO: EventName;
  ON_SNS_USER_INFO: EventName<[profile: { nickName?: string; avatarUrl?: string }]>;
  ON_UPLOAD_SNS_USER_INFO: EventName<[info: Record<string, unknown>]>;
  ON_ACCOUNT_LOGOUT: EventName;
  SDK_INIT_SUCCESS: EventName;
  SDK_LOGIN_SUCCESS: EventName<[login?: LoginData]>;
  SDK_LOGIN_FAIL: EventName;
  ON_START_LOGIN: EventName;
  ON_LOGIN_END: EventName;
  ON_LOGIN_OUT: EventName;
  ON_RESTART: EventName;
  GAME_PLAYER_INIT: EventName;
  UP_INFO_TO_CHANNEL: EventName<[kind: "createRole" | "enterGame" | "levelUp" | "exitGame"]>;
  GET_NATIVE_SYSTEM_INFO: EventName<[known: boolean]>;
  RECHARGE_ORDER_SUCCESS: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends SDKEvent {}
}

// Don't log these events, because they contain the account's data, including tokens.
Notifier.setIgnoreInfoLog([
  FrameEvent.NATIVE_SDK_LOGIN_SUCCESS,
  FrameEvent.NATIVE_SDK_LOGIN_FAIL,
  FrameEvent.SDK_LOGIN_SUCCESS,
]);
