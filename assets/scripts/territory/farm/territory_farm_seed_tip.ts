import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { GiftItemTips } from "#scripts/global/items/gift_item_tips";

interface FarmTip {
  pos: Point;
  itemId: number;
  /** Name to show instead of the item's own. */
  name?: string;
  incomeList?: readonly { itemId: number; count: number }[];
}

/** Shows the rewards for a growth stage of an animal. */
@component("territory_farm_seed_tip")
export class TerritoryFarmSeedTip extends GiftItemTips {
  override onShow({ pos, itemId, name, incomeList = [] }: FarmTip) {
    const itemList = incomeList.map(({ itemId: ItemId, count: Count }) => ({ ItemId, Count }));
    super.onShow({ pos, itemId, itemList });
    if (name) this.nameLabel.text = name;
  }
}
