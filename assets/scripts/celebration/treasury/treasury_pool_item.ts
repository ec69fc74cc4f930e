import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import type { TreasuryReward } from "#scripts/game_data/rules/treasury_rules";
import { TreasuryData } from "./treasury_data";

const TILE_SCALE = 0.72;

/** A reward, and how many of it are left. */
@component("treasury_pool_item")
export class TreasuryPoolItem extends BaseComponent {
  @ncg("reward") reward: Node;
  @ncg("flash") flash: Node;
  @ncg("left:lab") remainingLabel: Label;

  updateView({ ID, ItemId, Count, MaxRewardTimes }: TreasuryReward) {
    showItems(this.reward, { item: ItemId, count: Count }, { scale: TILE_SCALE });
    this.flash.active = MaxRewardTimes === 1;
    this.remainingLabel.text = `${MaxRewardTimes - TreasuryData.getLocalHistory(ID)}/${MaxRewardTimes}`;
  }
}
