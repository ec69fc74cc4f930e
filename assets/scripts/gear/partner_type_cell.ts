import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataPartner } from "./gamedata_partner";
import "./partner_type_item";

/** The pets of one kind, and how many of them are active. */
@component("partner_type_cell")
export class PartnerTypeCell extends CommonTableCell {
  override readonly item_name = "partner_type_item";

  @ncg("name:lab") nameLabel: Label;
  @ncg("count:lab") countLabel: Label;

  override updateView(index: number, type: number, view: CommonTableView) {
    this.initParse();
    const pets = GameDataPartner.getPartnerByType(type);
    const activePets = pets.filter((id) => GameDataPartner.isBattleById(id));
    this.nameLabel.text = Const.PartnerType[type];
    this.countLabel.text = `${activePets.length}/${pets.length}`;
    super.updateView(index, pets, view);
  }
}
