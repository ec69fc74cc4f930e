import { component } from "#engine/component";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import "./partner_type_cell";

/** The kinds of pets, each with its pets. */
@component("partner_type_window")
export class PartnerTypeWindow extends PopUp {
  static readonly resPath = "prefab/hall/partner/partner_type_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    this.list.createCellListByData(Object.keys(Const.PartnerType).map(Number));
  }
}
