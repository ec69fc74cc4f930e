import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import type { Grant } from "./vip_data";

/** One privilege of a VIP level. */
@component("shop_vip_add_item")
export class ShopVipAddItem extends BaseComponent {
  static readonly resPath = "prefab/hall/shop/vip/shop_vip_add_item";

  @ncg("name:lab") nameLabel: Label;
  @ncg("value:lab") valueLabel: Label;
  @ncg("new") newMark: Node;

  initData({ add, showAdd, new: isNew }: Grant) {
    const [prop] = add.split(":");
    this.nameLabel.text = GameDataConst.FightBaseProp[prop]?.name ?? "";
    this.valueLabel.text = `+${showAdd}`;
    this.newMark.active = isNew;
  }
}

/** Shows a line for each privilege. Reuses existing lines and creates missing ones. */
export function showGrants(parent: Node, rowPrefab: Prefab, grants: readonly Grant[]) {
  for (const [index, grant] of grants.entries()) {
    const node = parent.children[index] ?? parent.addChild(UIUtils.instantiate(rowPrefab));
    node.active = true;
    UIUtils.addScriptComponent(node, ShopVipAddItem).initData(grant);
  }
  for (const spare of parent.children.slice(grants.length)) spare.active = false;
}
