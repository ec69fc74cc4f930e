import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";

interface ItemCost {
  itemId: number;
  costCount: number;
}

/**
 * Shows how many of an item the player has and how many something costs, such as "3/5". The text is red if
 * the player has too few.
 */
@component("common_item_cost_view")
export class CommonItemCostView extends BaseView {
  static readonly resPath = "prefab/common/common_item_cost_view";

  @ncg("icon:spr") icon: Sprite;
  @ncg("count:lab") count: Label;
  private cost: ItemCost | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showCount, this);
  }

  override _initParams(params: Record<string, unknown>) {
    super._initParams(params);
    this.initParams(params as unknown as ItemCost);
  }

  initParams(cost: ItemCost) {
    this.initParse();
    this.cost = cost;
    GF.setTexture(this.icon, GF.getLocalItemPath(cost.itemId));
    this.showCount();
  }

  private showCount() {
    if (!this.cost) return;
    const { itemId, costCount } = this.cost;
    const ownedCount = GameDataPlayer.getItemCount(itemId);
    this.count.text = `${Util.formatNumber(ownedCount)}/${Util.formatNumber(costCount)}`;
    this.count.color = ownedCount < costCount ? palette.brightRed : palette.white;
  }
}
