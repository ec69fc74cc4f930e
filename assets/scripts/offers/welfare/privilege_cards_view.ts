import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import {
  GameDataPrivilegeCards,
  WelfaresPrivilegeCards,
} from "#scripts/commons/shop/gamedata_privilege_cards";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { PrivilegeSubpage } from "./privilege_subpage";
import { type PageExtra, WelfaresSubpage } from "./welfares_subpage";

/** The privilege cards with a tab for each, and a tab for the free gift. */
@component("privilege_cards_view")
export class PrivilegeCardsView extends WelfaresSubpage {
  static readonly resPath = "prefab/hall/shop/welfares/privilege_cards_view";

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;

  override onLoad() {
    super.onLoad();
    this.tabs.setOpenTabCallback((index, page) => {
      const card = GameDataPrivilegeCards.getPrivilegeCardCfgById(WelfaresPrivilegeCards[index]);
      page.components.find((part) => part instanceof PrivilegeSubpage)?.initView(card);
    });
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.showBadges, this);
    this.showBadges();
  }

  override initView(extra?: PageExtra) {
    const tab = extra?.jumpData?.pIdx;
    if (tab !== undefined) this.tabs.changeTab(tab);
  }

  private showBadges() {
    for (const [index, tab] of this.tabs.node.children.entries()) {
      const isCard = index < WelfaresPrivilegeCards.length;
      (tab.getChildByName("redpoint") as Node).active = isCard
        ? GameDataPrivilegeCards.isCardRedByIdx(index)
        : GameDataPrivilegeCards.isFreeItemRed();
    }
  }
}
