import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { Page } from "#scripts/global/windows/page";
import { type DrawPageOptions, DrawRoleMain } from "./draw_role_main";

const BADGE_KEYS = [RedDotKey.DrawRoleForever, RedDotKey.DrawRoleLegend];

/** All ways to get gloops, with a tab for each. */
@component("draw_role_main_window")
export class DrawRoleMainWindow extends Page {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_main_window";

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;

  override onLoad() {
    super.onLoad();
    const getBadge = (page: number) => this.tabs.getTab(page)?.getChildByName("redpoint") as Node;
    showBadges(Object.fromEntries(BADGE_KEYS.map((key, page) => [key, getBadge(page)])));
    this.tabs.initLock(DrawRoleMain.getLocks());
  }

  override onShow({ jumpData }: DrawPageOptions = {}) {
    const pages = [...this.tabs.names_page_script.keys()];
    const firstUnlocked = pages.find((page) => DrawRoleMain.isUnLockByIdx(page)) ?? 0;
    for (const page of pages) this.tabs.setTabActive(page, Boolean(DrawRoleMain.isgOpenByIdx(page)));
    this.tabs.changeTab(jumpData?.pIdx ?? firstUnlocked);
  }
}
