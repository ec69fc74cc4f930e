import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { type Bond, GameDataHandbook } from "./gamedata_handbook";
import "./personal_role_handbook_overview_item";

/** A bond with its gloops and its bonus. */
@component("personal_role_handbook_overview_cell")
export class PersonalRoleHandbookOverviewCell extends CommonTableCell {
  @ncg("name:lab") nameLabel: Label;
  @ncg("level:lab") levelLabel: Label;
  @ncg("bonus:lab") bonusLabel: Label;
  @ncg("redpoint") redpoint: Node;
  override readonly item_name = "personal_role_handbook_overview_item";
  private bond: Bond | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_HANDBOOK_ROLE, this.redraw, this);
  }

  override updateView(index: number, bond: Bond, list: CommonTableView) {
    super.updateView(index, bond.GloopIds, list);
    this.bond = bond;
    this.redraw();
  }

  @ccg("")
  onClickBond() {
    if (this.bond) openWindow("personal_role_handbook_window", { id: this.bond.ID });
  }

  private redraw() {
    const { bond } = this;
    if (!bond) return;
    const level = GameDataHandbook.getBondInfo(bond.ID)?.CurLevel || 0;
    this.nameLabel.text = bond.Name;
    this.levelLabel.text = `i18n_748(${level})`;
    this.bonusLabel.text = GameDataHandbook.getBondAdd(bond, level);
    this.redpoint.active = GameDataHandbook.canUpBond(bond.ID);
  }
}
