import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import GameView from "#scripts/client_core/screens/game_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import type { HallTabOptions } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { sendMessage } from "#scripts/protocol/send_message";
import "#scripts/commons/shop/offer_switches";

const TOKEN_TAB = 1;
/** Badge keys by tab. */
const BADGE_KEYS: readonly [tab: number, key: string][] = [
  [0, RedDotKey.Draw],
  [TOKEN_TAB, RedDotKey.TokenCoin],
  [3, RedDotKey.FreeDiamond],
  [4, RedDotKey.Special],
];

/** The tab to open, and optional data for it. The item tables only name the tab, as a string. */
type ShopJump = string | { pages: number; jumpData?: unknown };

/** The shop: a page of the hall with tabs of its own. */
@component("shop_view")
export class ShopView extends GameView {
  static readonly resPath = "prefab/hall/shop/shop_view";
  /** Prefab of the first tab. */
  static readonly dependentAssets = [{ path: "prefab/hall/draw_zhtw/zhtw_draw_view", type: "prefab" }];

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;

  override onLoad() {
    super.onLoad();
    // For players who can't pay with token coins, the tab for token coins shows the VIP levels instead.
    if (!UserInfo.showTokenPay) this.tabs.names_page_script[TOKEN_TAB] = "shop_vip_view";
    for (const index of this.tabs.names_page_script.keys())
      this.tabs.setTabActive(index, index === 0 || Boolean(SystemInfo.showShop));
    sendMessage("Draw_Refresh");
    const getBadge = (tab: number) => this.tabs.getTab(tab)?.find("redpoint") as Node;
    showBadges(Object.fromEntries(BADGE_KEYS.map(([tab, key]) => [key, getBadge(tab)])));
    registerGuideTargets(this, { shop_tab: ({ index }) => this.tabs.getTab(index) });
    getFeature("GuideManager").registerCondHandler(
      "shop_tab_selected",
      ({ index }) => this.tabs.getTabIdx() === index,
      this,
    );
    Notifier.listen(GameEventType.SHOP_JUMP_DATA, this.onJump, this);
  }

  override onShow(param?: HallTabOptions) {
    this.onJump(param);
  }

  private onJump({ jumpData }: HallTabOptions = {}) {
    const jump = jumpData as ShopJump | undefined;
    if (!jump) return;
    const { pages, jumpData: pageData } = typeof jump === "string" ? { pages: Number(jump) } : jump;
    // Other screens still lead to the tabs that `showShop` hides.
    if (pages === 0 || SystemInfo.showShop) this.tabs.changeTab(pages, pageData);
  }
}
