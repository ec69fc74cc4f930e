import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ProductCard } from "#scripts/commons/shop/product_card";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GF } from "#scripts/global/definitions/global_functions";

const IMAGE_FOLDER = "images/hall/shop/gift/";

/** A pack with its image. */
@component("shop_gift_item")
export class ShopGiftItem extends ProductCard {
  static readonly resPath = "prefab/hall/shop/gift/shop_gift_item";

  @ncg("picture:spr") picture: Sprite;

  initUI({ productId }: { productId: string }) {
    this.showProduct(ShopData.getProductInfo(productId));
  }

  protected override showOffer(product: Product) {
    super.showOffer(product);
    GF.setTexture(this.picture, IMAGE_FOLDER + product.pic);
  }
}

export { ShopGiftItem as default };
