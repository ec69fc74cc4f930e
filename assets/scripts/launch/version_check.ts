import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import type { PersistentDialog } from "./persistent_dialog";
import { whenTextsLoaded } from "./when_texts_loaded";

/** Scene that owns the question and withdraws it at its end. */
interface QuestionOwner {
  readonly question: PersistentDialog;
}

/**
 * Tells the player about a newer app in the store. The game continues, unless the operators require the
 * update.
 */
export function checkNewVersion(owner: QuestionOwner, goOn: () => void) {
  const { latestVersionInfo: newestRelease, appVersion } = SystemInfo;
  const newestVersion = Number.parseInt(newestRelease?.version, 10);
  if (!(newestVersion > Number.parseInt(appVersion, 10)) || newestRelease.noTips) return goOn();
  const { storage_version: key } = core.SDK;
  const lastOfferedVersion = Number.parseInt(core.Storage.getItem(key, "0"), 10);
  core.Storage.setItem(key, newestRelease.version);
  if (!newestRelease.loginLimit && newestRelease.once && lastOfferedVersion >= newestVersion) return goOn();

  core.LoadManager.stop();
  const continueLaunch = () => {
    core.LoadManager.resume();
    goOn();
  };
  const update = () => {
    if (newestRelease.loginLimit) {
      core.SDK.logoutAccount();
      core.LoadManager.reset();
    } else continueLaunch();
    core.Device.openUrl({ url: newestRelease.url || SystemInfo.appStoreUrl || "" });
  };
  const createButton = (content: string, callback: () => void) => ({
    content,
    callback() {
      owner.question.withdraw();
      callback();
    },
  });
  const showDialog = () => {
    closeAllWindows();
    const content = newestRelease.updateContent || "i18n_13556";
    const btns = [
      ...(newestRelease.loginLimit ? [] : [createButton("i18n_136", continueLaunch)]),
      createButton("i18n_170", update),
    ];
    owner.question.open({ title: "i18n_12198", content, showCancel: false, btns });
  };
  whenTextsLoaded(showDialog, owner);
}
