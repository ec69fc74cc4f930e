import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";

/** Storage key of a login address that a tester has chosen for the next start. */
export const DEBUG_LOGIN_KEY = "DEBUG_LOCAL_LOGIN_URL";

/**
 * Returns the login addresses that testers can choose from. A stored address that isn't among them is
 * ignored.
 */
export const getDebugLoginUrls = () => [SystemInfo.loginOnline, SystemInfo.loginFZ, SystemInfo.loginTest];

/** Adds the login addresses to the debug menu. */
export function registerDebugLogins() {
  const entries = [0, 1, 2].map((index) => ({
    // Read when the menu opens, because the remote configuration may change them.
    title: () => getDebugLoginUrls()[index],
    callfunc: () => {
      core.Storage.setItem(DEBUG_LOGIN_KEY, getDebugLoginUrls()[index]);
      GF.showTip("需要重启游戏");
    },
  }));
  regDebugList(entries, "切换登录地址", false, true);
}
