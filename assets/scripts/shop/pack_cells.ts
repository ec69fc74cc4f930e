import { type ComponentName, component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ShopDayItemBase } from "./shop_day_item_base";
import type { StorePack } from "./store_pack";

/** The packs that contain gems, or those that contain token coins. */
abstract class PackCells extends ShopDayItemBase<string[]> {
  static override readonly values = ["itemPre"];

  declare itemPre: Prefab;
  protected abstract readonly itemScript: ComponentName;

  override initData({ itemData: ids }: { itemData: string[] }) {
    const { children } = this.node;
    for (const [index, id] of ids.entries()) {
      const node = children[index] ?? this.node.addChild(UIUtils.instantiate(this.itemPre));
      node.active = true;
      (UIUtils.addScriptComponent(node, this.itemScript) as StorePack).initUI(id, index);
    }
    for (const spare of children.slice(ids.length)) spare.active = false;
  }
}

@component("shop_token_coin_cells")
export class ShopTokenCoinCells extends PackCells {
  static readonly resPath = "prefab/hall/shop/token_coin/shop_token_coin_cells";

  override numH = 880;
  protected override readonly itemScript = "shop_token_coin_item";
}

@component("shop_diamond_cells")
export class ShopDiamondCells extends PackCells {
  override numH = 700;
  protected override readonly itemScript = "shop_diamond_item";
}
