import { component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { Layout } from "#engine/widgets/layout";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { PersonalWingItem } from "./personal_wing_item";
import { PersonalWingItemBase } from "./personal_wing_item_base";

/** The wings of one quality. */
@component("personal_wing_cell")
export class PersonalWingCell extends PersonalWingItemBase<readonly number[]> {
  static override readonly values = ["wingItem"];

  declare wingItem: Prefab;

  protected show(groups: readonly number[]) {
    for (const group of groups) {
      const item = UIUtils.instantiate(this.wingItem);
      this.node.addChild(item);
      UIUtils.addScriptComponent(item, PersonalWingItem).initData(group);
    }
    this.node.getComponent(Layout)?.updateLayout();
  }
}
