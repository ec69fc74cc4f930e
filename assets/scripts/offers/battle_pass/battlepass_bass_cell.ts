import type { Component, ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A cell that shows one of several panels. Each panel is created when it is first needed. */
export abstract class BattlepassBassCell extends CommonTableCell {
  private readonly panels = new Map<Prefab, Node>();

  protected showPanel<Panel extends Component>(prefab: Prefab, name: ComponentName) {
    const shown = this.panels.get(prefab) ?? UIUtils.instantiate(prefab, name);
    if (!this.panels.has(prefab)) this.node.addChild(shown);
    this.panels.set(prefab, shown);
    for (const panel of this.panels.values()) panel.active = panel === shown;
    return shown.getComponent<Panel>(name) as Panel;
  }
}
