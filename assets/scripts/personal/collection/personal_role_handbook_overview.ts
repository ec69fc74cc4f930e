import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataHandbook } from "./gamedata_handbook";
import "./personal_role_handbook_overview_cell";

/** The unlocked bonds between gloops, starting with those of the gloop `gloopId`. */
@component("personal_role_handbook_overview")
export class PersonalRoleHandbookOverview extends PopUp {
  static readonly resPath = "prefab/personal/personal_role_handbook_overview";

  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onShow({ gloopId }: { gloopId?: number } = {}) {
    const hasGloop = ({ GloopIds }: { GloopIds: number[] }) => GloopIds.includes(gloopId ?? 0);
    const bonds = GameDataHandbook.getBonds();
    const others = bonds.filter((bond) => !hasGloop(bond));
    this.list.createCellListByData([...bonds.filter(hasGloop), ...others]);
  }
}
