import { game } from "#engine/game";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Const } from "#scripts/global/definitions/const2";
import { Launcher } from "./launcher";
import type { PersistentDialog } from "./persistent_dialog";
import { restartGame } from "./restart";
import { openCustomerService } from "./set_up_service_window";

/** Tells the player about a lost connection. Every answer reconnects. */
export type ConnectionDialog = (question: PersistentDialog, text: string, reconnect: () => void) => void;

const TITLE_TEXT = "i18n_3";

/** Returns the code by which the support team can find the player. */
export function formatErrorCode() {
  const user = core.UserInfo;
  return user.userId ? `\n errorcode: ${user.getEncryptUid()}` : "";
}

export function timeOutTip() {
  const tips = SystemInfo.tcpTimeOutTips;
  return tips[Math.floor(Math.random() * tips.length)] ?? "i18n_694";
}

export const showConnectionLost: ConnectionDialog = (question, text, reconnect) =>
  question.open({ title: TITLE_TEXT, content: text }, reconnect);

export const askToReconnect: ConnectionDialog = (question, text, reconnect) => {
  const buttonOptions = { showCancel: true, confirmText: "i18n_691", cancelText: "i18n_12454" };
  question.open({ title: TITLE_TEXT, content: text, ...buttonOptions }, ({ cancel }) => {
    if (cancel) openCustomerService();
    reconnect();
  });
};

/** Tells the player that another device uses the account, which isn't possible at the same time. */
export function showOtherLogin(question: PersistentDialog) {
  const { tcpServerTips } = SystemInfo;
  const isLogin = game.scene.name === Const.SCENE_NAME.LOGIN;
  const tips = tcpServerTips && isLogin ? `\n\n ${tcpServerTips}` : "";
  question.open(
    { title: TITLE_TEXT, content: `i18n_11187${formatErrorCode()}${tips}`, ...RESTART_OR_CLOSE_OPTIONS },
    ({ cancel }) => {
      if (cancel) core.Device.exitGameProgram();
      else restartGame();
    },
  );
}

/**
 * Tells the player that this version is too old. `message` contains the required version, followed by a
 * comma.
 */
export function showVersionTooOld(question: PersistentDialog, message?: string) {
  const [newest] = (message ?? "").split(",");
  // Insert the version here, because a text key can't contain nested values.
  const version = newest && core.I18N.getCfgString(`i18n_697(${newest})`);
  question.open(
    { title: TITLE_TEXT, content: `i18n_698(${version})`, ...RESTART_OR_CLOSE_OPTIONS },
    ({ cancel }) => {
      if (!cancel) restartGame();
      // During maintenance, the game stays open with the maintenance notice.
      else if (!Launcher.isServerDown || SystemInfo.restartCancelExit) core.Device.exitGameProgram();
    },
  );
}

/** Tells the player that the server has new data, then restarts the game. */
export function showUpdateRequired(question: PersistentDialog) {
  question.open({ title: TITLE_TEXT, content: "i18n_695" }, () => core.Device.restartMiniProgram());
}

/** Asks the player what to do after a failed login to the account service. */
export function askAboutAccount(question: PersistentDialog, retry: () => void) {
  const buttonOptions = { showCancel: true, confirmText: "i18n_691", cancelText: "i18n_690" };
  question.open({ title: TITLE_TEXT, content: "i18n_12064", ...buttonOptions }, ({ cancel }) => {
    if (cancel) core.Device.restartMiniProgram();
    else retry();
  });
}

const RESTART_OR_CLOSE_OPTIONS = { showCancel: true, confirmText: "i18n_690", cancelText: "i18n_699" };
