import { type ComponentName, findComponentClass } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { CoreConfig } from "#scripts/client_core/settings/default_config";

const TIP_WINDOW = "msg_box_tip";

const show = (name: string, param: object) =>
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: name as ComponentName, param });

export interface MsgBoxOptions {
  title?: string;
  content?: string;
  choose?: unknown;
  confirm?: unknown;
  cancel?: unknown;
  complete?: unknown;
}

/** Options of the platform's dialog. The texts may be text keys. */
export interface ModalOptions {
  title?: string;
  content?: string;
  confirmText?: string;
  cancelText?: string;
  [option: string]: unknown;
}

const MODAL_TEXTS = ["title", "content", "confirmText", "cancelText"] as const;

/** Messages to the player: toasts, dialogs and the loading window. */
export class UIMessagesAbility {
  showLoading(text?: string, seconds = 0, mask?: unknown) {
    const duration = seconds > 0 ? seconds : undefined;
    const param = text ? { info: text, duration, mask } : { info: "加载中...", duration };
    show(CoreConfig.UI.Script.CommonLoading, param);
  }

  closeLoading() {
    Notifier.trigger(FrameEvent.VIEW_EVENT, {
      action: "hide",
      name: CoreConfig.UI.Script.CommonLoading as ComponentName,
    });
  }

  showMsgBox({ title, content, choose, confirm, cancel, complete }: MsgBoxOptions) {
    show(CoreConfig.UI.Script.CommonMsgBox, { title, content, choose, confirm, cancel, complete });
  }

  /** Shows a toast. With `again` false, only if none is visible. */
  showTip(text?: string, again = true, offset = 160) {
    if (!text) {
      Log.w("showTip", "tip is empty");
      return;
    }
    if (!findComponentClass(TIP_WINDOW)) {
      // Only log the text: opening a missing screen would show a toast, and lead back here forever.
      Log.w("showTip", TIP_WINDOW, text);
      return;
    }
    if (!again && isTipShown()) return;
    show(TIP_WINDOW, { text, offsetY: offset });
  }

  showModal(...args: [options: ModalOptions] | unknown[]) {
    const frame = core.getModule("Frame");
    const [options] = args;
    if (args.length !== 1 || typeof options !== "object" || options === null)
      return frame?.showModal(...args);
    return frame?.showModal(translate(options as ModalOptions));
  }
}

function isTipShown() {
  return (core.UIModule.getModule("ViewFactory")?.findWindow(TIP_WINDOW).length ?? 0) > 0;
}

function translate(options: ModalOptions): ModalOptions {
  const language = core.getModule("I18N");
  const texts: ModalOptions = {};
  for (const name of MODAL_TEXTS) {
    const text = options[name];
    if (text) texts[name] = language?.getCfgString(text) ?? text;
  }
  return { ...options, ...texts };
}
