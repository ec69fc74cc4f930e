import type { EditRecord } from "#scripts/client_core/binding/node_config";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/settings/remote_config";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";

@regSysConfig("DebugServer")
class DebugServerSettings {
  /**
   * IP address that begins like those of all test servers. Testers only enter the last numbers of a server's
   * address.
   */
  debugServerAddress = "10.0.0.1";
  /** The live account service, for logins with the testers' password. */
  debugLiveAccountUrl = "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends DebugServerSettings {}
}

export const SERVER_KEY = "LOCAL_SNS_LOGIN_SERVER_KEY";
const ACCOUNT_KEY = "LOCAL_SNS_LOGIN_CODE_KEY";
const PORT = 6001;

/** Returns the events that call `onServerTyped` once a tester has entered a server in the field `node`. */
export const createServerFieldEvents = (node: string): EditRecord[] =>
  (["editingDidEnded", "editingReturn"] as const).map((key) => ({ node, key, handler: "onServerTyped" }));

/**
 * Returns the login address for a tester's input: "7", "3.7", "host:port", a full address, or an empty string
 * for the default.
 */
export function toServerUrl(text: string) {
  const typedText = text.trim();
  if (!typedText) return SystemInfo.loginTest;
  if (/https?:/.test(typedText)) return typedText;
  if (typedText.includes(":")) return `http://${typedText}/`;
  const last = typedText.split(".");
  const addressParts = SystemInfo.debugServerAddress.split(".");
  return `http://${[...addressParts.slice(0, Math.max(0, addressParts.length - last.length)), ...last].join(".")}:${PORT}/`;
}

/**
 * Returns the account that the tester used last, and selects it for the login. A new device gets an account
 * of its own.
 */
export function restoreAccount() {
  const { Frame, Storage } = core;
  Frame.SNSLoginCode = Storage.getItem(ACCOUNT_KEY, Storage.getLocalUUID());
  return Frame.SNSLoginCode;
}

/** Stores an account given as "id" or "platform:id". The platform has no effect. */
export function storeAccount(text: string) {
  const [, platform, id] = /^(?:([^:]*):)?(.*)$/.exec(text) ?? [];
  SystemInfo.loginTestPlatform = platform;
  if (!id) return;
  core.Storage.setItemToLocalStorage(ACCOUNT_KEY, id);
  core.Frame.SNSLoginCode = id;
}
