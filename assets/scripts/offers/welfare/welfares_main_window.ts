import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { GameDataWelfares, WelfaresPagecfg } from "./gamedata_welfares";
import { type PageExtra, WelfaresSubpage } from "./welfares_subpage";

const BADGE_KEYS = [
  RedDotKey.DailyDiscount,
  RedDotKey.AccumulateCharge,
  RedDotKey.Fund,
  RedDotKey.PrivilegeCards,
];
const BOUGHT_TEXT = "i18n_862";
/** Shop for the currency of the daily specials. */
const EXCHANGE_SHOP_PARAMS = { shopId: 101, costId: 11024001 };

interface PageTarget {
  pIdx: number;
  extra?: PageExtra;
}

/** Reads the target of a jump: a `PageTarget`, a tab, or a tab and a tab within it, as in "3,1". */
function parseJump(jumpData: unknown): PageTarget | undefined {
  if (typeof jumpData === "object") return (jumpData as PageTarget | null) ?? undefined;
  if (jumpData === undefined || jumpData === "") return undefined;
  const [pIdx, tabIndex] = String(jumpData).split(",").map(Number);
  if (!WelfaresPagecfg[pIdx]) return undefined;
  return tabIndex === undefined ? { pIdx } : { pIdx, extra: { jumpData: { pIdx: tabIndex } } };
}

/** The welfare page, with four tabs. */
@component("welfares_main_window")
export class WelfaresMainWindow extends Page {
  static readonly resPath = "prefab/hall/shop/welfares/welfares_main_window";

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;
  @ncg({ path: "bottom.pass:but", type: "Node" }) passButton: Node;
  @ncg("bottom.pass:but.face.name:lab") passNameLabel: Label;
  @ncg("bottom.pass:but.face.price:lab") passPriceLabel: Label;
  @ncg({ path: "bottom.buyAll:but", type: "Node" }) buyAllButton: Node;
  @ncg("bottom.buyAll:but.face.former.price:lab") formerPriceLabel: Label;
  @ncg("bottom.buyAll:but.face.price:lab") price: Label;
  @ncg({ path: "bottom.exchange:but", type: "Node" }) exchangeButton: Node;
  /** Target of the last jump. Used once. */
  private pendingJump: PageTarget | undefined = undefined;
  private hasPrices = false;

  override onLoad() {
    super.onLoad();
    const getBadge = (tab: number) => this.tabs.getTab(tab)?.getChildByName("redpoint") as Node;
    showBadges(Object.fromEntries(BADGE_KEYS.map((key, tab) => [key, getBadge(tab)])));
    const { FUND_TOGGLE_SHOW, FUND_PASS_BUY, DAILY_BUY_SHOW, DAILY_DISCOUNT_STATS } = GameEventType;
    Notifier.listen(FUND_TOGGLE_SHOW, this.showPass, this);
    Notifier.listen(FUND_PASS_BUY, this.redrawPass, this);
    Notifier.listen(DAILY_BUY_SHOW, this.showBuyAll, this);
    Notifier.listen(DAILY_DISCOUNT_STATS, this.redrawBuyAll, this);
    this.showPass(false);
    this.showBuyAll(false);
    this.updateTabs();
    this.tabs.setOpenTabCallback((index, page) => this.openPage(index, page));
  }

  override onShow({ jumpData }: { jumpData?: unknown } = {}) {
    const jump = parseJump(jumpData);
    // A tab that is already open isn't opened again.
    if (!jump || jump.pIdx === this.tabs.getTabIdx()) return;
    this.pendingJump = jump;
    this.tabs.changeTab(jump.pIdx);
  }

  @ccg("bottom.pass:but")
  onClickPass() {
    if (!getFeature("FundManager").bChapterByPass()) openWindow("fund_pass_window");
  }

  @ccg("bottom.buyAll:but")
  onClickBuyAll() {
    if (GameDataWelfares.isBuyAllDaily()) openWindow("daily_discount_window");
    else GF.showTip(BOUGHT_TEXT);
  }

  @ccg("bottom.exchange:but")
  onClickExchange() {
    openWindow("guild_shop_window", EXCHANGE_SHOP_PARAMS);
  }

  /** Hides the tabs of pages that aren't available, and starts with the first one that is. */
  private updateTabs() {
    const pages = this.tabs.names_page_script.map((_page, index) => {
      const isOpen = GameDataWelfares.isPageAvailable(index);
      this.tabs.setTabActive(index, isOpen);
      return isOpen;
    });
    if (SystemInfo.iosInAppPurchseCard) pages[WelfaresWindowPageIdx.PrivilegeCard] = false;
    const first = pages.indexOf(true);
    if (first >= 0) this.tabs.idx_default_tab = first;
  }

  private openPage(index: number, page: Node) {
    const extra = this.pendingJump?.pIdx === index ? this.pendingJump.extra : undefined;
    if (this.pendingJump?.pIdx === index) this.pendingJump = undefined;
    page.components.find((part) => part instanceof WelfaresSubpage)?.initView(extra);
  }

  // Bottom bar

  private showPass(isShown: boolean) {
    this.passButton.active = isShown;
    this.redrawPass();
  }

  private redrawPass() {
    const fund = getFeature("FundManager");
    const product = ShopData.getProductInfo(fund.getChapterPassId());
    if (!this.passButton.active || !product) return;
    const isBought = fund.bChapterByPass();
    this.passNameLabel.text = product.displayName;
    this.passPriceLabel.text = isBought ? BOUGHT_TEXT : ShopData.getProductShowPrice(product);
    GF.setNodeGray(this.passButton, isBought, true);
  }

  private showBuyAll(isShown: boolean) {
    const isOffered = isShown && Boolean(SystemInfo.hwDailyDisCount);
    this.buyAllButton.active = isOffered;
    this.exchangeButton.active = isOffered;
    const { list, fix } = GameDataWelfares.getCfgs();
    if (isOffered && !this.hasPrices && fix) {
      this.hasPrices = true;
      this.formerPriceLabel.text = ShopData.getProductsShowPrice(list);
      this.price.text = ShopData.getProductShowPrice(fix);
    }
    this.redrawBuyAll();
  }

  private redrawBuyAll() {
    GF.setNodeGray(this.buyAllButton, !GameDataWelfares.isBuyAllDaily(), true);
  }
}
