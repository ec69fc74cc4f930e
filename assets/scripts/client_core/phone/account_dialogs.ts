import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";

export function showNotice(content: string, callback?: () => void) {
  core.UIUtils.msgBox({ title: "提示", content, btns: [{ content: "确 认", callback }] });
}

export function askForRealName(decline: () => void, accept: () => void) {
  const param = {
    title: "i18n_3",
    content: "i18n_12688",
    showCancel: true,
    btns: [
      { content: "i18n_136", callback: decline },
      { content: "i18n_12687", callback: accept },
    ],
  };
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "msg_box_window", param });
}

/** Asks the player to allow notifications in the phone's settings. */
export function askForNotifications(callback: (answer: { cancel?: boolean }) => void) {
  core.UIUtils.showModal({
    title: "i18n_3",
    content: "i18n_13289",
    confirmText: "i18n_13290",
    cancelText: "i18n_136",
    showCancel: true,
    callback,
  });
}
