import { game } from "#engine/game";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Const } from "#scripts/global/facts/const2";
import { Launcher } from "./launcher";
import { restartGame } from "./restart";
import { openCustomerService } from "./set_up_service_window";
import type { StandingQuestion } from "./standing_question";

/** Tells of a lost connection; behind every answer the game connects again. */
export type ConnectionDialog = (question: StandingQuestion, text: string, reconnect: () => void) => void;

const TITLE = "i18n_3";

/** Lets the support team find the player. */
export function errorCode() {
  const user = core.UserInfo;
  return user.userId ? `\n errorcode: ${user.getEncryptUid()}` : "";
}

export function timeOutTip() {
  const tips = SystemInfo.tcpTimeOutTips;
  return tips[Math.floor(Math.random() * tips.length)] ?? "i18n_694";
}

export const tellOfLoss: ConnectionDialog = (question, text, reconnect) =>
  question.ask({ title: TITLE, content: text }, reconnect);

export const askToReconnect: ConnectionDialog = (question, text, reconnect) => {
  const captions = { showCancel: true, confirmText: "i18n_691", cancelText: "i18n_12454" };
  question.ask({ title: TITLE, content: text, ...captions }, ({ cancel }) => {
    if (cancel) openCustomerService();
    reconnect();
  });
};

/** Two devices cannot play with one account. */
export function askAboutOtherLogin(question: StandingQuestion) {
  const { tcpServerTips } = SystemInfo;
  const isLogin = game.scene.name === Const.SCENE_NAME.LOGIN;
  const tips = tcpServerTips && isLogin ? `\n\n ${tcpServerTips}` : "";
  question.ask(
    { title: TITLE, content: `i18n_11187${errorCode()}${tips}`, ...restartOrClose },
    ({ cancel }) => {
      if (cancel) core.Device.exitGameProgram();
      else restartGame();
    },
  );
}

/** The server names the version that it wants first, then a comma. */
export function askAboutVersion(question: StandingQuestion, message?: string) {
  const [newest] = (message ?? "").split(",");
  // Filled in here: a value with a value of its own is more than a text key can hold.
  const version = newest && core.I18N.getCfgString(`i18n_697(${newest})`);
  question.ask({ title: TITLE, content: `i18n_698(${version})`, ...restartOrClose }, ({ cancel }) => {
    if (!cancel) restartGame();
    // The notice of the maintenance is still there.
    else if (!Launcher.isServerDown || SystemInfo.restartCancelExit) core.Device.exitGameProgram();
  });
}

/** The server has new data, which only a restart brings. */
export function tellOfUpdate(question: StandingQuestion) {
  question.ask({ title: TITLE, content: "i18n_695" }, () => core.Device.restartMiniProgram());
}

/** The account service did not let the player in again. */
export function askAboutAccount(question: StandingQuestion, retry: () => void) {
  const captions = { showCancel: true, confirmText: "i18n_691", cancelText: "i18n_690" };
  question.ask({ title: TITLE, content: "i18n_12064", ...captions }, ({ cancel }) => {
    if (cancel) core.Device.restartMiniProgram();
    else retry();
  });
}

const restartOrClose = { showCancel: true, confirmText: "i18n_690", cancelText: "i18n_699" };
