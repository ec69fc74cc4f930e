import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { UserInfo } from "./user_info";

@regSysConfig("AndSDK")
class AccountPages {
  /** Page where players of the `hwGoogle` channel request the deletion of their account. */
  logoffFormUrl = "";
  /** Page where players of other channels request the deletion of their account. */
  logoffUrl = "";
  /** Code of the game on the page for deleting accounts. */
  logoffGameName = "";
  /** Salt of the signature that the page for deleting accounts checks. */
  logoffSalt = "";
}

/** Returns the address of the page where the player requests the deletion of their account. */
export function createDeletionUrl(isVerified: boolean) {
  if (SystemInfo.channel === "hwGoogle") return SystemInfo.logoffFormUrl;
  const account = {
    sdkurl: SystemInfo.loginUrl.replace(/\/$/, ""),
    appid: SystemInfo.gameId,
    clientid: SystemInfo.clientId,
    uid: UserInfo.userId,
    roleid: UserInfo.roleId,
    gameid: SystemInfo.gameId,
    cloudid: SystemInfo.cloudId,
    gamename: SystemInfo.logoffGameName,
    certification: isVerified ? 1 : 0,
    ischannel: 0,
  };
  const signed = { ...account, vksdktoken: UserInfo.token };
  const createUrl = (fields: object) => `${SystemInfo.logoffUrl}?${ComUtils.dataToUrlStr(fields)}`;
  Log.d("logoff", createUrl(account));
  return createUrl({ ...signed, sign: createSignature(signed) });
}

/**
 * Signs the fields by their unencoded values, because the service calculates the same signature from those.
 */
function createSignature(fields: Record<string, unknown>) {
  const pairs = Object.keys(fields)
    .sort()
    .map((key) => `${key}=${fields[key]}`);
  return EncodeDecode.hex_md5(pairs.join("&") + SystemInfo.logoffSalt);
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AccountPages {}
}
