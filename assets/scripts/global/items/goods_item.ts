import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { getKindIconPath } from "./item_rows";
import { RewardItem } from "./reward_item";

/** Cell for equipment, a pet or a skill book, with a small icon that shows which of them it is. */
@component("goods_item")
export class GoodsItem extends RewardItem {
  static override readonly resPath = "prefab/common/goods_item";

  @ncg({ path: "item_type", type: "Sprite" }) kind: Sprite;

  override fresh() {
    super.fresh();
    const kindIconPath = getKindIconPath(this.itemId);
    this.kind.node.active = kindIconPath !== undefined;
    if (kindIconPath) GF.setTexture(this.kind, kindIconPath);
  }
}
