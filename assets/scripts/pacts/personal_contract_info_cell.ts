import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { Contract } from "./gamedata_contract";

/** The chance of rolling a grade. */
@component("personal_contract_info_cell")
export class PersonalContractInfoCell extends CommonTableCell {
  @ncg("quality:spr") quality: Sprite;
  @ncg("chance:lab") chanceLabel: Label;

  override updateView(_index: number, gradeId: number, _view: CommonTableView) {
    this.initParse();
    const grade = Contract.ContractColorPoolConfigData.getOne(gradeId);
    if (!grade) return;
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + grade.attrColor);
    this.chanceLabel.text = `${(100 * grade.show_value).toFixed(4)}%`;
  }
}
