import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { StorePack } from "./store_pack";

const IMAGE_PATH = "images/hall/shop/token_coin/token_coin_icon";

/** A pack of token coins. The first purchase of most packs includes a bonus. */
@component("shop_token_coin_item")
export class ShopTokenCoinItem extends StorePack {
  static readonly resPath = "prefab/hall/shop/token_coin/shop_token_coin_item";

  @ncg("picture:spr") picture: Sprite;
  @ncg("bonus.icon:spr") bonusIcon: Sprite;

  protected override showPicture(index: number) {
    GF.setTexture(this.picture, `${IMAGE_PATH}${index}`);
  }

  protected override getPriceText(product: Product) {
    return SystemInfo.useUSDollar ? super.getPriceText(product) : `￥${product.price}`;
  }

  protected override showBonus(productId: string) {
    const gift = ShopData.getProductDBInfo(productId);
    this.bonus.active = gift !== undefined && ShopData.getProductBuyCount(productId) === 0;
    if (!gift) return;
    const { item, count } = parseReward(gift.content);
    GF.setTexture(this.bonusIcon, GF.getLocalItemPath(Number(item)));
    this.bonusCountLabel.text = `x${count}`;
  }
}

export { ShopTokenCoinItem as default };
