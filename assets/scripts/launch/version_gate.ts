import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import type { PersistentDialog } from "./persistent_dialog";
import { whenTextsLoaded } from "./when_readable";

/** Scene that owns the question and withdraws it at its end. */
interface Stage {
  readonly question: PersistentDialog;
}

/**
 * Tells the player about a newer app in the store. The game continues, unless the operators require the
 * update.
 */
export function checkNewVersion(stage: Stage, goOn: () => void) {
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
  const answer = (content: string, callback: () => void) => ({
    content,
    callback() {
      stage.question.withdraw();
      callback();
    },
  });
  const showDialog = () => {
    closeAllWindows();
    const content = latest.updateContent || "i18n_13556";
    const btns = [...(latest.loginLimit ? [] : [answer("i18n_136", pass)]), answer("i18n_170", update)];
    stage.question.open({ title: "i18n_12198", content, showCancel: false, btns });
  };
  whenTextsLoaded(showDialog, stage);
}
