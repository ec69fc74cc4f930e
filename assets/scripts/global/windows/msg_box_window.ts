import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { stretchPanel } from "#scripts/global/widgets/stretch_panel";
import type { BoxButton, BoxOptions } from "./game_windows";
import { MissedRequests } from "./missed_requests";
import { TextWindow } from "./text_window";

const missed = new MissedRequests("msg_box_window");

/** Returns the buttons from left to right. */
function getButtons({ btns, callback, showCancel, confirmText, cancelText }: BoxOptions): BoxButton[] {
  if (btns && btns.length > 0) return btns.slice(0, 2);
  const answer = (confirm: boolean) => () => callback?.({ confirm, cancel: !confirm });
  const confirm = { content: confirmText || "i18n_176", callback: answer(true) };
  return showCancel ? [{ content: cancelText || "i18n_136", callback: answer(false) }, confirm] : [confirm];
}

/**
 * Asks the player a question, or shows a message with a single button. Each question or message has its own
 * box, the latest one on top.
 */
@component("msg_box_window")
export class MsgBoxWindow extends TextWindow {
  static readonly resPath = "prefab/hall/common/msg_box_window";

  override duplicate = true;

  @ncg({ path: "window.left:but", type: "Node" }) left: Node;
  @ncg({ path: "window.right:but", type: "Node" }) right: Node;
  /** Replaces the right button if the action can't be undone. */
  @ncg({ path: "window.sure:but", type: "Node" }) sure: Node;
  @ncg({ list: "window.[left,right,sure]:but.face.label:lab" }) captions: Label[];
  @ncg("window.check") check: Node;
  @ncg("window.check.tick:tog") tick: Toggle;
  @ncg("window.check.more:lab") checkLabel: Label;
  private buttons: BoxButton[] = [];

  override onShow(options: BoxOptions = {}) {
    missed.repeat(this);
    this.showText(options.title, options.content);
    this.showButtons(getButtons(options), Boolean(options.isRedSureBtn));
    if (options.isCheckNex) this.showCheck(options);
  }

  private showButtons(buttons: BoxButton[], isRed: boolean) {
    this.buttons = buttons;
    const [left, right, sure] = this.captions;
    left.text = buttons[0].content;
    right.text = sure.text = buttons[buttons.length - 1].content;
    const isAlone = buttons.length === 1;
    this.left.active = !isAlone;
    this.right.active = !isRed;
    this.sure.active = isRed;
    for (const node of [this.right, this.sure]) {
      if (isAlone) node.x = 0;
      // Ignore early taps on a question, since the player hasn't read it yet. A message with a single button
      // may be closed immediately.
      const button = node.getComponent(Button);
      if (button) button.pays = !isAlone;
    }
  }

  /** Adds a checkbox to the question. With `CheckShowType`, it is checked in advance. */
  private showCheck({ checkContent, CheckShowType }: BoxOptions) {
    this.check.active = true;
    this.tick.isChecked = Boolean(CheckShowType);
    if (checkContent) this.checkLabel.text = String(checkContent);
    const { windowNode, area, check } = this;
    if (windowNode) stretchPanel(windowNode, area, area.height + check.height);
    this.content.node.y += check.height / 2;
  }

  @ccg("window.left:but")
  onClickLeft() {
    this.answer(this.buttons[0]);
  }

  @ccg(["window.right:but", "window.sure:but"])
  onClickRight() {
    this.answer(this.buttons[this.buttons.length - 1]);
  }

  private answer({ callback }: BoxButton) {
    if (!this.isShow) return;
    const { checkCallBack, isCheckNex } = this.showParam as BoxOptions;
    const isTicked = this.tick.isChecked;
    this.close();
    if (isCheckNex && typeof checkCallBack === "function") checkCallBack(isTicked);
    callback?.();
  }
}
