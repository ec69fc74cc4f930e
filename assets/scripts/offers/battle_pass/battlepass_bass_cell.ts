import type { Component, ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A cell that shows one of several panels. Each panel is created when it is first needed. */
export abstract class BattlepassBassCell extends CommonTableCell {
  private readonly panelsByPrefab = new Map<Prefab, Node>();

  protected showPanel<Panel extends Component>(prefab: Prefab, name: ComponentName) {
    const shownPanel = this.panelsByPrefab.get(prefab) ?? UIUtils.instantiate(prefab, name);
    if (!this.panelsByPrefab.has(prefab)) this.node.addChild(shownPanel);
    this.panelsByPrefab.set(prefab, shownPanel);
    for (const panel of this.panelsByPrefab.values()) panel.active = panel === shownPanel;
    return shownPanel.getComponent<Panel>(name) as Panel;
  }
}
