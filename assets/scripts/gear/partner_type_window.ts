import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { Const } from "#scripts/global/facts/const2";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import "./partner_type_cell";

/** The kinds of pets, each with those that belong to it. */
@component("partner_type_window")
export class PartnerTypeWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/partner/partner_type_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onShow() {
    this.list.createCellListByData(Object.keys(Const.PartnerType).map(Number));
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
