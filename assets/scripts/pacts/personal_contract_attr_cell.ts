import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getPropName } from "#scripts/commons/goods/bonus_texts";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { PoolAttr } from "./gamedata_contract";
import { showRecommendation } from "./recommend_marks";

/** A property and its maximum. */
@component("personal_contract_attr_cell")
export class PersonalContractAttrCell extends CommonTableCell {
  @ncg("name:lab") nameLabel: Label;
  @ncg("recommend") recommend: Node;

  override updateView(_index: number, entry: { pIdx: number; data: PoolAttr }, _view: CommonTableView) {
    this.initParse();
    const [attr, maximum] = entry.data;
    this.nameLabel.text = `${getPropName(attr)} (0 ~ ${maximum})`;
    showRecommendation(this.recommend, entry.pIdx, attr);
  }
}
