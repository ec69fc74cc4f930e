import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/facts/global_functions";
import { closeAllWindows } from "#scripts/global/windows/open_window";

/** Tells of a newer app in the store. Players go on unless the operators want them to update first. */
export function checkNewVersion(goOn: () => void) {
  const { latestVersionInfo: latest, appVersion } = SystemInfo;
  const offered = Number.parseInt(latest?.version, 10);
  if (!(offered > Number.parseInt(appVersion, 10)) || latest.noTips) return goOn();
  const { storage_version: key } = core.SDK;
  const offeredBefore = Number.parseInt(core.Storage.getItem(key, "0"), 10);
  core.Storage.setItem(key, latest.version);
  if (!latest.loginLimit && latest.once && offeredBefore >= offered) return goOn();

  core.LoadManager.stop();
  const pass = () => {
    core.LoadManager.resume();
    goOn();
  };
  const update = () => {
    if (latest.loginLimit) {
      core.SDK.logoutAccount();
      core.LoadManager.reset();
    } else pass();
    core.Device.openUrl({ url: latest.url || SystemInfo.appStoreUrl || "" });
  };
  closeAllWindows();
  GF.msgBox({
    title: "i18n_12198",
    content: latest.updateContent || "i18n_13556",
    showCancel: false,
    btns: [
      ...(latest.loginLimit ? [] : [{ content: "i18n_136", callback: pass }]),
      { content: "i18n_170", callback: update },
    ],
  });
}
