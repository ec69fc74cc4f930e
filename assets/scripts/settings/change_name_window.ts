import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getVisiblePart } from "#scripts/game_data/rules/names";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { resumeDraft } from "#scripts/global/windows/drafts";
import { PopUp } from "#scripts/global/windows/pop_up";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";

/** `GlobalConfigData` row with the price of another name, in gems. */
const PRICE_ROW = 10023;

/** X position of the cost next to the gem. Without the gem, the cost is centered. */
const COST_X = 10;

/** Changes the player's name. The first change is free. */
@component("change_name_window")
export class ChangeNameWindow extends PopUp {
  static readonly resPath = "prefab/hall/set_up/change_name_window";
  static readonly nodeConfig: NodeConfig = {
    editEvents: [{ node: "window.name", key: "editingReturn", handler: "onClickChange" }],
  };

  override displayType = DisplayType.FreeFloat;

  @ncg({ path: "window.name", type: "EditBox" }) editBox: EditBox;
  @ncg("window.change:but.face.cost:lab") cost: Label;
  @ncg("window.change:but.face.gem") gem: Node;

  override onShow() {
    // Hide the platform's own community button, which would lie above this window.
    Notifier.trigger(GameEventType.SETUP_HIDE_GAMECLUB);
    const { editBox } = this;
    editBox.notI18n$ = true;
    editBox.text = "";
    editBox.maxLength = Const.NameLimitLength;
    editBox.hint = `i18n_565(${Const.NameLimitLength})`;
    resumeDraft(editBox, "name");
    this.showCost();
  }

  @ccg("window.change:but")
  onClickChange() {
    const nick = this.editBox.text;
    core.Frame.checkTouchyWords(nick, (refused) => {
      if (refused || !getVisiblePart(nick)) GF.showTip("i18n_958");
      else this.confirm(nick);
    });
  }

  override onClose() {
    Notifier.trigger(GameEventType.SETUP_SHOW_GAMECLUB);
  }

  private get changeCount() {
    return GameDataPlayer.getGamePlayer().UgcManager.editNickCnt;
  }

  private get isFree() {
    return !(this.changeCount > 0);
  }

  private showCost() {
    const { isFree } = this;
    this.cost.text = isFree ? "i18n_886" : getGlobalSetting(PRICE_ROW);
    this.cost.node.x = isFree ? 0 : COST_X;
    this.gem.active = !isFree;
  }

  private confirm(nick: string) {
    // Update the cost, because an earlier change may have used up the free one although its response was
    // lost.
    this.showCost();
    const { changeCount } = this;
    const content = this.isFree ? "i18n_960" : `i18n_959(${this.cost.text})`;
    confirmThen(content, () => {
      // Only rename the player if no earlier change was completed while the confirmation was open.
      if (changeCount === this.changeCount) void this.rename(nick);
      else if (this.isAlive) this.showCost();
    });
  }

  private async rename(nick: string) {
    // Only one change at a time: the next one would cost gems, although the confirmation may have said that
    // it is free.
    const response = await runExclusively(ChangeNameWindow, () =>
      sendRequest("SetStringProp", { PropList: { nick } }),
    );
    if (!response || response.Code || !this.isAlive) return;
    GF.showTip("i18n_961");
    this.close();
  }
}
