import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { StorePack } from "./store_pack";

/**
 * A pack of gems with the bonus of the next purchase. Also shows the bonus of later purchases if it is
 * smaller.
 */
@component("shop_diamond_item")
export class ShopDiamondItem extends StorePack {
  @ncg("picture") picture: Node;

  protected override showPicture(index: number) {
    for (const [slot, gem] of this.picture.children.entries()) gem.active = slot <= index;
  }

  protected override showBonus(productId: string) {
    const extra = ShopData.getCurExtraReward(productId);
    const lowestExtra = ShopData.getLowestExtra(productId);
    this.bonus.active = extra > 0;
    this.bonusCountLabel.text =
      lowestExtra < extra ? `+${extra}\ni18n_31120005(${lowestExtra})` : `+${extra}`;
  }
}
