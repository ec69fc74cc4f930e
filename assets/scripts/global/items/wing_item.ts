import { component } from "#engine/component";
import { RewardItem } from "./reward_item";

/** A pair of wings, which are larger than their tile. */
@component("wing_item")
export class WingItem extends RewardItem {
  static override readonly resPath = "prefab/common/wing_item";
}
