import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { isGuiding } from "#scripts/commons/guide/is_guiding";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { RecordOf } from "#scripts/entity/record";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";

export type Offer = RecordOf<"TimeLimitItem">;
export type OfferRow = TableRow<"TimeLimitConfigData">;
/** Offers in the window, and the indexes of those that the player hasn't seen yet. */
export type ShownOffers = [offers: Offer[], fresh: number[]];

interface Entrance {
  node: { active: boolean };
  isAlive: boolean;
  setTime(end: number): void;
}

interface OffersWindow {
  isAlive: boolean;
  show(shown: ShownOffers): void;
  close(): void;
}

const WINDOW_NAME = "time_limit_window";

/**
 * Whether the player is on the map of the guild war or in a fight of the Heavenly Palace, which offers must
 * not cover.
 */
const isPlayerBusy = () => getFeature("GameDataGVG").isInGvgScene() || getFeature("tiangong_data").bFighting;

const findRow = ({ ID }: Offer) => ConfigLoad.TimeLimitConfigData.getOne(ID);
const getPriority = (offer: Offer) => findRow(offer)?.priority ?? 0;

/** Limited-time offers for this player, one from each group. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export default class gamedata_time_limit {
  private static entrance: Entrance | undefined = undefined;
  private static openedWindow: OffersWindow | undefined = undefined;
  private static isStarted = false;
  private static offers: Offer[] = [];
  private static readonly offersByGroup = new Map<number, Offer[]>();
  private static readonly seenIds = new Set<number>();
  private static readonly rowsByProduct = new Map<string, OfferRow>();
  private static newIndexes: number[] = [];
  /** IDs of new offers that still have to be presented. */
  private static readonly unannounced = new Set<number>();
  private static earliestEnd = 0;
  private static showsPopupAtLogin = false;

  /** Called with the new icon whenever the hall opens. The first call starts the offers. */
  static init(entrance: Entrance) {
    if (!SystemInfo.showShop || entrance === Gifts.entrance) return;
    // Replace the previous hall's icon, which may not have been destroyed yet.
    Gifts.entrance = entrance;
    if (Gifts.isStarted) {
      Gifts.refreshEntrance();
      return;
    }
    Gifts.isStarted = true;
    bus.setModule("TimeLimitGift", Gifts);
    Notifier.listen(GameEventType.POP_WINDOW_START, Gifts.collectWindow, Gifts);
    // If several rows sell the same product, the last one counts.
    const rows = Object.values(ConfigLoad.TimeLimitConfigData.getAll());
    for (const row of rows) Gifts.rowsByProduct.set(row.productId, row);
    Gifts.onPlayerInit();
    register_handler("GamePlayer", "TimeLimitMgr", Gifts.onOffersChanged);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, Gifts.refresh, Gifts);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, Gifts.onPlayerInit, Gifts);
    Notifier.listen(FrameEvent.TIME_HOURLY, Gifts.rebuild, Gifts);
  }

  static checkValid({ ExpireTime, ProductId }: Offer, time: number) {
    return ExpireTime > time && ShopData.canBuyProduct(ProductId);
  }

  static initData() {
    // While the window is open, new offers appear in it and need no pop-up.
    const isOpen = Gifts.window !== undefined;
    Gifts.groupOffers();
    const bestOffers = [...Gifts.offersByGroup].sort(([a], [b]) => a - b).map(([, [first]]) => first);
    Gifts.offers = bestOffers.sort((a, b) => getPriority(a) - getPriority(b));
    Gifts.newIndexes = [];
    for (const [index, { ID }] of Gifts.offers.entries()) {
      if (!isOpen && !Gifts.seenIds.has(ID)) Gifts.newIndexes.push(index);
      Gifts.seenIds.add(ID);
    }
    const ends = Gifts.offers.map(({ ExpireTime }) => ExpireTime);
    Gifts.earliestEnd = ends.length > 0 ? Math.min(...ends) : 0;
  }

  static refreshEntrance() {
    const { entrance } = Gifts;
    if (!entrance?.isAlive) return;
    entrance.node.active = Gifts.offers.length > 0;
    if (entrance.node.active) entrance.setTime(Gifts.earliestEnd);
  }

  static refresh() {
    Gifts.rebuild();
    if (Gifts.window) Gifts.refreshWindow();
    else Gifts.queueNewOffers();
  }

  static checkPop() {
    if (Gifts.hasNewOffers()) Gifts.showsPopupAtLogin = true;
  }

  static collectWindow() {
    const show = Gifts.showsPopupAtLogin;
    Gifts.showsPopupAtLogin = false;
    registerLoginPopup("popgift", () => show && Gifts.offers.length > 0, Gifts.popWindow);
  }

  static popWindow() {
    if (!isPlayerBusy()) openWindow(WINDOW_NAME, Gifts.windowParams);
  }

  /** Called after a won fight in the Heavenly Palace. Shows the offer of this type, but only once. */
  static checkGiftPop(type: number) {
    const offer = Gifts.offers.find(({ Type }) => Type === type);
    if (!offer) return;
    const key = `${UserInfo.playerId}_${type}_fight_${offer.ID}`;
    GameDataPopWinds.queueOffer(() => {
      // Check again, because the offer may have been bought or have ended while it waited in the queue.
      if (core.Storage.getItem(key) || !Gifts.checkValid(offer, ServerTime.getServerTime())) return;
      openWindow(WINDOW_NAME, Gifts.windowParams);
      core.Storage.setItem(key, 1);
    });
  }

  static getLimitGift(productId: string) {
    return Gifts.offers.find(({ ProductId }) => ProductId === productId);
  }

  static getLimitCfg(productId: string) {
    return Gifts.rowsByProduct.get(productId);
  }

  static clearIds() {
    Gifts.seenIds.clear();
  }

  /** Called by the window when it opens, and without an argument when it closes. */
  static setWindow(window?: OffersWindow) {
    Gifts.openedWindow = window;
    // The open window shows all offers, so none is new any more.
    Gifts.unannounced.clear();
  }

  /**
   * The open window, unless it was destroyed. If all windows are destroyed at the same time, it doesn't
   * report that it closes.
   */
  private static get window() {
    return Gifts.openedWindow?.isAlive ? Gifts.openedWindow : undefined;
  }

  static clearNew() {
    Gifts.newIndexes = [];
  }

  private static get windowParams(): ShownOffers {
    return [Gifts.offers, Gifts.newIndexes];
  }

  private static hasNewOffers() {
    return Gifts.newIndexes.length > 0 && !isGuiding();
  }

  private static queueNewOffers() {
    if (!Gifts.hasNewOffers() || isPlayerBusy()) return;
    for (const index of Gifts.newIndexes) Gifts.unannounced.add(Gifts.offers[index].ID);
    GameDataPopWinds.queueOffer(Gifts.presentNewOffers);
  }

  /** Runs when no other window is open. By that time, a rebuild of the list may have cleared `newIndexes`. */
  private static presentNewOffers() {
    Gifts.newIndexes = Gifts.offers.flatMap(({ ID }, index) => (Gifts.unannounced.has(ID) ? index : []));
    if (Gifts.hasNewOffers()) Gifts.popWindow();
  }

  private static groupOffers() {
    Gifts.offersByGroup.clear();
    const now = ServerTime.getServerTime();
    for (const offer of GameDataPlayer.getGamePlayer().TimeLimitMgr.values()) {
      const group = findRow(offer)?.groupId;
      if (!group || !Gifts.checkValid(offer, now)) continue;
      Gifts.offersByGroup.set(group, [...(Gifts.offersByGroup.get(group) ?? []), offer]);
    }
    for (const offers of Gifts.offersByGroup.values())
      offers.sort((a, b) => getPriority(a) - getPriority(b) || a.LockTime - b.LockTime);
  }

  private static rebuild() {
    Gifts.initData();
    Gifts.refreshEntrance();
  }

  private static refreshWindow() {
    if (Gifts.offers.length > 0) Gifts.window?.show(Gifts.windowParams);
    else Gifts.window?.close();
  }

  private static onPlayerInit() {
    Gifts.rebuild();
    if (Gifts.window) Gifts.refreshWindow();
    else Gifts.checkPop();
  }

  private static onOffersChanged() {
    Gifts.rebuild();
    Gifts.queueNewOffers();
  }
}

const Gifts = gamedata_time_limit;

bus.setModule("gamedata_time_limit", gamedata_time_limit);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_time_limit: typeof gamedata_time_limit;
    TimeLimitGift: typeof gamedata_time_limit;
  }
}
