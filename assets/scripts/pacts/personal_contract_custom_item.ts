import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GF } from "#scripts/global/definitions/global_functions";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";
import type { CostPart } from "./gamedata_contract";

/** An item that a signing costs: how many the player has, and how many are needed. */
@component("personal_contract_custom_item")
export class PersonalContractCustomItem extends BaseView {
  @ncg("icon:spr") icon: Sprite;
  @ncg("count:lab") count: Label;
  itemId = 0;

  initParams({ itemId, needCnt, curCnt }: CostPart) {
    this.initParse();
    this.itemId = itemId;
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.count.text = `${Util.formatNumber(curCnt, ABBREVIATE_FROM)}/${Util.formatNumber(needCnt, ABBREVIATE_FROM)}`;
    this.count.color = curCnt < needCnt ? palette.brightRed : palette.white;
  }
}
