import type { EditRecord } from "#scripts/client_core/binding/node_config";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/settings/remote_config";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

@regSysConfig("DebugServer")
class DebugServerSettings {
  /** Testers name their own server by the last numbers of this address. */
  debugServerAddress = "10.0.0.1";
  /** The live account service, for logins with the testers' pass. */
  debugLiveAccountUrl = "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends DebugServerSettings {}
}

export const SERVER_KEY = "LOCAL_SNS_LOGIN_SERVER_KEY";
const ACCOUNT_KEY = "LOCAL_SNS_LOGIN_CODE_KEY";
const PORT = 6001;

/** Lets the field for a tester's server call `onServerTyped` once it is filled. */
export const onServerField = (node: string): EditRecord[] =>
  (["editingDidEnded", "editingReturn"] as const).map((key) => ({ node, key, handler: "onServerTyped" }));

/** The login address that a tester means: "7", "3.7", "host:port", a whole address, or nothing for the usual one. */
export function testServerUrl(text: string) {
  const typed = text.trim();
  if (!typed) return SystemInfo.loginTest;
  if (/https?:/.test(typed)) return typed;
  if (typed.includes(":")) return `http://${typed}/`;
  const last = typed.split(".");
  const known = SystemInfo.debugServerAddress.split(".");
  return `http://${[...known.slice(0, Math.max(0, known.length - last.length)), ...last].join(".")}:${PORT}/`;
}

/** Whom the tester played as last; a new device has an account of its own. */
export function storedAccount() {
  const { Frame, Storage } = core;
  Frame.SNSLoginCode = Storage.getItem(ACCOUNT_KEY, Storage.getLocalUUID());
  return Frame.SNSLoginCode;
}

/** Takes "id", or "platform:id" to play as on another platform. */
export function storeAccount(text: string) {
  const [, platform, id] = /^(?:([^:]*):)?(.*)$/.exec(text) ?? [];
  SystemInfo.loginTestPlatform = platform;
  if (!id) return;
  core.Storage.setItemToLocalStorage(ACCOUNT_KEY, id);
  core.Frame.SNSLoginCode = id;
}
