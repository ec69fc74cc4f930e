import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import type { TreasuryReward } from "#scripts/game_data/rules/treasury_rules";

const TILE_SCALE = 0.9;

export interface TreasuryChance {
  data: TreasuryReward;
  showProbStr: string;
}

/** A reward with its probability. */
@component("treasury_all_reward_item")
export class TreasuryAllRewardItem extends BaseComponent {
  @ncg("reward") reward: Node;
  @ncg("chance:lab") chanceLabel: Label;

  initData({ data: { ItemId, Count }, showProbStr }: TreasuryChance) {
    showItems(this.reward, { item: ItemId, count: Count }, { scale: TILE_SCALE });
    this.chanceLabel.text = showProbStr;
  }
}
