import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { Contract } from "./gamedata_contract";
import "./personal_contract_attr_cell";

/** All that a page of pacts can bring. */
@component("personal_contract_attr_window")
export class PersonalContractAttrWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/contract/personal_contract_attr_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onShow({ pIdx }: { pIdx: number }) {
    this.list.createCellListByData(Contract.getPageAllAttrs(pIdx).map((data) => ({ pIdx, data })));
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    personal_contract_attr_window: { pIdx: number };
  }
}
