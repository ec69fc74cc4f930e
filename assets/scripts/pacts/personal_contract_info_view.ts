import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { RichText } from "#engine/widgets/rich_text";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { Contract } from "./gamedata_contract";
import "./personal_contract_info_cell";

/** The odds of the grades, and the limits of the passive bonuses. */
@component("personal_contract_info_view")
export class PersonalContractInfoView extends PopUp {
  static readonly resPath = "prefab/hall/personal/contract/personal_contract_info_view";

  override mask = BACKDROP_OPACITY;

  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.lines") capLines: Node;

  override onShow() {
    const grades = Object.keys(Contract.ContractColorPoolConfigData.getAll()).map(Number);
    this.list.createCellListByData(grades.sort((a, b) => b - a));
    this.showCaps();
  }

  private showCaps() {
    const { capLines } = this;
    const count = Contract.getContractPageCnt();
    while (capLines.children.length < count) capLines.addChild(GF.instantiate(capLines.children[0]));
    for (const [index, row] of capLines.children.entries()) {
      const [first] = Contract.ContractConfigData.getContractCfg(index + 1);
      const text = row.getComponent(RichText);
      if (text && first)
        text.text = `<color=#ffffff>${first.Name}</color> <color=#FFD800>${first.Desc}</color>`;
    }
  }
}
