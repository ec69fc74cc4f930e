import { component } from "#engine/component";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { Contract } from "./gamedata_contract";
import "./personal_contract_attr_cell";

/** All attributes that a page of pacts can roll. */
@component("personal_contract_attr_window")
export class PersonalContractAttrWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/contract/personal_contract_attr_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onShow({ pIdx }: { pIdx: number }) {
    this.list.createCellListByData(Contract.getPageAllAttrs(pIdx).map((data) => ({ pIdx, data })));
  }
}
