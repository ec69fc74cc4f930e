import { component } from "#engine/component";
import type { EditBox } from "#engine/widgets/edit_box";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { redeemCode } from "./redeem_code";

/** Redeems codes that players get outside of the game. */
@component("cd_key_window")
export class CdKeyWindow extends PopUp {
  static readonly resPath = "prefab/settings/cd_key_window";
  static readonly nodeConfig: NodeConfig = {
    editEvents: [{ node: "window.code", key: "editingReturn", handler: "onClickConfirm" }],
  };

  @ncg({ path: "window.code", type: "EditBox" }) editBox: EditBox;

  override onShow() {
    this.editBox.notI18n$ = true;
    this.editBox.text = "";
  }

  @ccg("window.confirm")
  async onClickConfirm() {
    const code = this.editBox.text.trim();
    if (!code) return GF.showTip("i18n_606");
    // Check for the testers' password first, which opens their tools and brings no rewards.
    if (core.ConsoleTool.checkDebugPassWord(code)) return this.close();
    const isPaid = await redeemCode(code);
    // Only clear the input if it still contains this code, because the player may be typing the next one.
    if (isPaid && this.isAlive && this.editBox.text.trim() === code) this.editBox.text = "";
  }
}
