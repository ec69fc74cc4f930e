import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataPartner } from "./gamedata_partner";
import { showItemWithLevel } from "./goods_cell";

/** A pet in the list of its kind, with a frame if it is active. */
@component("partner_type_item")
export class PartnerTypeItem extends BaseComponent {
  static readonly resPath = "prefab/hall/partner/partner_type_item";

  @ncg("icon") holder: Node;
  @ncg("worn") worn: Node;
  private itemId = 0;

  initData(itemId: number) {
    this.initParse();
    this.itemId = itemId;
    this.worn.active = GameDataPartner.isBattleById(itemId);
    showItemWithLevel(this.holder, itemId, GameDataPartner.getBagInfoById(itemId));
  }

  @ccg("")
  onClickItem() {
    openWindow("items_detail_window", { item: this.itemId, showBtn: true });
  }
}
