import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { BingoRewardState } from "./bingo_data";

export type BingoReward = TableRow<"BingoRewardConfigData">;

/** A reward on the board, and whether the player has received it. */
export abstract class BingoRewardBase extends BaseView {
  @ncg({ path: "btn", type: "Node" }) button: Node;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("count:lab") count: Label;
  @ncg("mask") overlay: Node;
  @ncg("received") received: Node;
  /** The line, or the number of lines, that earns the reward. */
  protected target = 0;
  protected itemId = 0;

  protected abstract get state(): BingoRewardState;

  initData({ TypeParam, Content }: BingoReward) {
    const [{ itemId, count }] = parseItems(Content);
    this.target = TypeParam;
    this.itemId = itemId;
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.count.text = Util.formatNumber(count);
    this.updateUI();
  }

  updateUI() {
    const isReceived = this.state === BingoRewardState.received;
    this.overlay.active = isReceived;
    this.received.active = isReceived;
  }

  @ccg("btn")
  onClickBtn() {
    getFeature("GameDataManager").clickItemIntroduce(this.itemId, this.icon.node);
  }
}
