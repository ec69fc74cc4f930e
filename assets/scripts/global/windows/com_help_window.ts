import { component } from "#engine/component";
import { MsgTipWindow } from "./msg_tip_window";

/** A short help text. */
@component("com_help_window")
export class ComHelpWindow extends MsgTipWindow {
  static override readonly resPath = "prefab/common/com_help_window";
}
