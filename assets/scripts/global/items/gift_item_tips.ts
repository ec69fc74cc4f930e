import { component } from "#engine/component";
import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { GF } from "#scripts/global/definitions/global_functions";
import { getBoxRow, getItemRow } from "./item_rows";
import { type ItemTip, SevenWelfareTips } from "./seven_welfare_tips";

/** Distance between the tapped item and the bubble. */
const BUBBLE_DISTANCE = 30;

/** Bubble that describes a tapped item. It opens above or below the item, wherever there is more space. */
@component("gift_item_tips")
export class GiftItemTips extends SevenWelfareTips {
  static override readonly resPath = "prefab/hall/shop/gift/gift_item_tips";

  override onShow(param: ItemTip) {
    const { itemId, pos } = param;
    const box = getItemRow(itemId) ? undefined : getBoxRow(itemId);
    if (!getItemRow(itemId) && !box) {
      this.close();
      GF.showTip("i18n_985");
      return;
    }
    param.isBox = box !== undefined;
    super.onShow(box ? { ...param, itemList: getBoxContents(box.rewards) } : param);
    if (box) this.showTexts(box.displayName, box.des);
    this.moveTipTo(pos);
  }

  private moveTipTo(pos: ItemTip["pos"]) {
    const { tipBg, tipArrow } = this;
    const { x, y } = this.node.toLocal(pos.x, pos.y);
    const isBelow = pos.y > 0;
    tipBg.setAnchor(0.5, isBelow ? 1 : 0);
    tipBg.y = y + (isBelow ? -BUBBLE_DISTANCE : BUBBLE_DISTANCE);
    tipArrow.setPosition(x, y);
    tipArrow.scaleY = isBelow ? -1 : 1;
  }
}

/** Returns the contents of a box, which are rows of `BoxRewardConfigData` with these IDs. */
export function getBoxContents(rewards: number[]) {
  const table = getGameTables()?.BoxRewardConfigData;
  return rewards.flatMap((id) => {
    const row = table?.getOne(id);
    return row ? { ItemId: row.itemId, Count: row.fix } : [];
  });
}
