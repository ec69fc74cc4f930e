import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { PersonalRoleHandbookOverviewItem } from "./personal_role_handbook_overview_item";

/** A gloop of the bond. A tap returns to the roster and selects the gloop there. */
@component("personal_role_handbook_item")
export class PersonalRoleHandbookItem extends PersonalRoleHandbookOverviewItem {
  static override readonly resPath = "prefab/personal/personal_role_handbook_item";

  @ncg("name:lab") nameLabel: Label;
  @ncg("activate") activateMark: Node;

  override initData(gloopId: number) {
    super.initData(gloopId);
    const isOwned = GameDataRole.getRoleOwnDataById(gloopId) !== undefined;
    const fragments = GameDataRole.getRoleFrammentCount(gloopId);
    this.nameLabel.text = GameDataRole.getRoleCfgDataById(gloopId)?.roleName ?? "";
    this.activateMark.active = !isOwned && fragments >= GameDataRole.getRoleSynthesisFragmentCount(gloopId);
  }

  @ccg("btn")
  onClickGloop() {
    for (const window of ["personal_role_handbook_window", "personal_role_handbook_overview"] as const)
      ViewFactory.closeWindow(window);
    Notifier.trigger(GameEventType.SELECT_ROLE_ITEM, this.gloopId);
  }
}
