import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { GameDataPrivilegeCards } from "#scripts/commons/shop/gamedata_privilege_cards";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { PrivilegeCardStatus } from "#scripts/global/definitions/game_enums";
import { PrivilegeSubpage } from "./privilege_subpage";

/** The tab with a free daily gift for every player. */
@component("welfare_card")
export class WelfareCard extends PrivilegeSubpage {
  static readonly resPath = "prefab/hall/shop/welfares/welfare_card";

  override initView() {
    const { freeItem } = GameDataPrivilegeCards;
    if (freeItem) this.privilegeCard.showGift(freeItem.name, freeItem.content);
    super.initView();
  }

  override updateView() {
    const { canTake, hasTaken } = PrivilegeCardStatus;
    this.curState = GameDataPrivilegeCards.isFreeItemRed() ? canTake : hasTaken;
    this.discount.active = false;
    this.showButtons();
  }

  @ccg("yellow:but")
  onClickClaim() {
    const { freeItem } = GameDataPrivilegeCards;
    if (freeItem && this.curState === PrivilegeCardStatus.canTake)
      void GameDataExchange.exchangeIem(freeItem.ID);
  }
}
