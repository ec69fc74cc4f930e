import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

interface Region {
  ID: number;
  /** Text key of the region's name. */
  Name: string;
}

/** A region in the list next to the servers. */
@component("server_group_item")
export class ServerGroupItem extends CommonTableCell {
  @ncg({ list: ["normal.name:lab", "selected.name:lab"] }) names: Label[];
  @ncg("normal") normal: Node;
  @ncg("selected") selected: Node;
  private region = 0;
  private select: ((region: number) => void) | undefined = undefined;

  override updateView(_index: number, { ID, Name }: Region, view: CommonTableView) {
    this.region = ID;
    this.select = view.getParams() as (region: number) => void;
    for (const label of this.names) label.text = Name;
    const isSelected = ID === GameDataServer.selectRegionId;
    this.normal.active = !isSelected;
    this.selected.active = isSelected;
  }

  @ccg("normal")
  onClickSelect() {
    this.select?.(this.region);
  }
}
