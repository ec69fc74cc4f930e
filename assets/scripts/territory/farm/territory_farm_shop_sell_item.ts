import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow } from "#scripts/global/items/item_rows";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataFarm } from "./gamedata_farm";

const HARVEST_COIN_ID = Const.ITEMS.item_11022037;

export interface OwnedCrop {
  itemId: number;
  itemNum: number;
}

/** A crop that the player can sell. */
@component("territory_farm_shop_sell_item")
export class TerritoryFarmShopSellItem extends BaseComponent {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_shop_sell_item";

  @ncg("reward") reward: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg({ path: "sell.face.price.icon", type: "Sprite" }) coin: Sprite;
  @ncg("sell.face.price.count:lab") priceLabel: Label;
  private crop: OwnedCrop;

  initData(crop: OwnedCrop) {
    this.crop = crop;
    const { itemId, itemNum } = crop;
    showItems(this.reward, { item: itemId, count: itemNum });
    this.nameLabel.text = getItemRow(itemId)?.name ?? "";
    GF.setTexture(this.coin, GF.getLocalItemPath(HARVEST_COIN_ID));
    this.priceLabel.text = this.price;
  }

  @ccg("sell")
  onClickSell() {
    const { itemId, itemNum } = this.crop;
    openWindow("common_exchange_window", {
      costItemId: itemId,
      costItemCount: 1,
      exchangeItemId: HARVEST_COIN_ID,
      exchangeItemCount: this.price,
      exchangeMaxCount: itemNum,
      callback: (count: number) => GameDataFarm.requestSellCrops(itemId, count),
    });
  }

  private get price() {
    return GameDataFarm.getCropInfo(this.crop.itemId)?.price ?? 0;
  }
}
