import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { enterMine } from "./enter_mine";
import { HomelandItemView } from "./homeland_item_view";
import { MineConst } from "./mine_const";
import { MineMessage } from "./mine_message";

/** Button beside the player's camp that opens the mine, with the number of pickaxes. */
@component("mine_entrance")
export class MineEntrance extends HomelandItemView {
  @ncg("title.redpoint") redpoint: Node;
  @ncg({ path: "mine:but", type: "Node" }) button: Node;
  override itemId: number = MineConst.ItemId.Tiegao;

  override onLoad() {
    super.onLoad();
    showBadge(this.redpoint, RedDotKey.Mine);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, MineMessage.reqCheckTiegao, this);
  }

  /** Updates the number of pickaxes, because some may have been added since the player was here. */
  override onEnable() {
    super.onEnable();
    MineMessage.reqCheckTiegao();
  }

  /**
   * Hides the number of pickaxes until the player visits the mine for the first time, because they get most of
   * the first ones there.
   */
  protected override showCount() {
    super.showCount();
    const hasVisited = GameDataPlayer.getGamePlayer().MineManager.DeepEnd > 0;
    for (const part of [this.icon, this.num]) if (part) part.node.active = hasVisited;
  }

  getMineBtnNode(): Node | undefined {
    return this.button;
  }

  @ccg("mine:but")
  onClickMine() {
    return enterMine();
  }
}
