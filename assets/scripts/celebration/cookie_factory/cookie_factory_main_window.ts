import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { Page } from "#scripts/global/windows/page";

const SHOP_TAB = 1;

/** The factory at work. Below it, players exchange cookies or buy more of them. */
@component("cookie_factory_main_window")
export class CookieFactoryMainWindow extends Page {
  static readonly resPath = "prefab/hall/activity/cookie_factory/cookie_factory_main_window";

  @ncg("scene.factory") factory: Node;
  @ncg({ path: "top.cookies", type: CommonItemView }) cookies: CommonItemView;
  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;
  @ncg("tabs.tab2.redpoint") shopBadge: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.COOKIEFACTORY_SELECT_STORE, this.openShop, this);
    showBadge(this.shopBadge, RedDotKey.CookieFactoryStore);
    this.cookies.initParams({ itemId: Const.ITEMS.Cookie });
    const puff = tween(this.factory)
      .to(0.5, { scaleY: 1.03 }, { easing: "sineInOut" })
      .to(0.5, { scaleY: 1 }, { easing: "sineInOut" });
    tween(this.factory).forever(puff).start();
  }

  private openShop() {
    this.tabs.changeTab(SHOP_TAB);
  }
}
