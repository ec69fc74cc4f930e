import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GF } from "#scripts/global/definitions/global_functions";
import { providers } from "#scripts/global/definitions/providers";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { getBoxRow, getItemRow, getKindIconPath, getTilePath } from "./item_rows";
import { ItemType } from "./item_type";

/** Counts above this are shortened. For coins, this begins at 1000. */
const MAX_FULL_COUNT = 999_999;

/** Cell for an item in a pack or a list of rewards. */
@component("gift_common_item")
export class GiftCommonItem extends BaseComponent {
  static readonly resPath = "prefab/common/gift_common_item";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "item_type", type: "Sprite" }) itemType: Sprite;
  @ncg({ path: "num", type: "Label" }) num: Label;
  private _itemId = -1;
  private _isBox = false;

  init(itemId: number, count: number) {
    const row = getItemRow(itemId);
    const box = row ? undefined : getBoxRow(itemId);
    if (!row && !box) return this.node.destroy();
    this._itemId = itemId;
    this._isBox = box !== undefined;
    GF.setTexture(this.quality, getTilePath(row?.quality ?? box?.star));
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    const kindIconPath = getKindIconPath(itemId);
    this.itemType.node.opacity = kindIconPath ? 255 : 0;
    if (kindIconPath) GF.setTexture(this.itemType, kindIconPath);
    const isAbbreviated = itemId === COIN_ID || count > MAX_FULL_COUNT;
    this.num.text = `x${isAbbreviated ? Util.formatNumber(count) : count}`;
  }

  @ccg("quality")
  onClickQuality() {
    const { _itemId: itemId, _isBox: isBox, quality } = this;
    const tip = { itemId, isBox, pos: quality.node.worldPosition };
    if (getBoxRow(itemId)?.type === "optional") providers.showItemInfo(itemId, quality.node);
    else if (getItemRow(itemId)?.itemType === ItemType.Wing) openWindow("wing_gift_item_tips", tip);
    else openWindow("gift_item_tips", tip);
  }
}
