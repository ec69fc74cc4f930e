import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_DAY_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { claimGifts } from "#scripts/commons/shop/claim";
import { GameDataPrivilegeCards } from "#scripts/commons/shop/gamedata_privilege_cards";
import { findGift, isGiftLeft } from "#scripts/commons/shop/gifts";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { BUNDLE_DAYS, WELFARE_STORE_ID } from "#scripts/game_data/rules/shop_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

@regSysConfig("GameDataWelfares")
class WelfareSettings {
  /**
   * Whether the daily specials also contain a currency that has a shop. The page then has buttons for that
   * shop and for the bundle.
   */
  hwDailyDisCount = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends WelfareSettings {}
}

/**
 * Pages in the order of their tabs: the `GlobalConfigData` row that enables each, and its unlock condition.
 */
export const WelfaresPagecfg: readonly { openId: number; lock: string }[] = [
  { openId: 11, lock: SystemTargetType.WELFARE },
  { openId: 12, lock: SystemTargetType.WELFARE },
  { openId: 10, lock: SystemTargetType.WELFARE },
  { openId: 16, lock: SystemTargetType.Privilege },
];

/** Claim state of a reward with a condition, such as a step in a recharge event. */
export enum AccumulateStatus {
  notCompelte = 0,
  canTake = 1,
  hasTaken = 2,
}

export type Step = TableRow<"AccumulateChargeConfigData">;

/** `GlobalConfigData` row that enables the welfare page. */
const ENABLED_ROW = 9;
/** Values of `labelID` for the bundle and the specials without the currency. */
const DEFAULT_LABELS = { bundle: 1, specials: 2 };
/** Values of `labelID` for the bundle and the specials that also contain the currency. */
const CURRENCY_LABELS = { bundle: 3, specials: 4 };

const isRowEnabled = (row: number) => ConfigLoad.GlobalConfigData.getInt(row) !== 0;

function getProductsByLabel(label: number): Product[] {
  const rows = ShopData.getProductsByStoreId(WELFARE_STORE_ID).filter((row) => row.labelID === label);
  return rows.flatMap(({ productId }) => ShopData.getProductInfo(productId) ?? []);
}

const hasBought = ({ productId }: Product) => ShopData.getProductBuyCount(productId) > 0;

/**
 * Returns the labels of the specials that are on sale, with or without the currency. A player who has bought
 * a bundle keeps the specials that belong to it.
 */
const getLabels = () =>
  [DEFAULT_LABELS, CURRENCY_LABELS].find(({ bundle }) => getProductsByLabel(bundle).some(hasBought)) ??
  (SystemInfo.hwDailyDisCount ? CURRENCY_LABELS : DEFAULT_LABELS);

/** The daily specials, and the gifts for days on which the player has paid for something. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export class GameDataWelfares {
  static init() {
    const notify = () => {
      Notifier.trigger(GameEventType.WELFARE_UPDATE);
      Notifier.trigger(GameEventType.DAILY_DISCOUNT_STATS);
      Notifier.trigger(GameEventType.WELFARE_CUMULATIVE_RECHARGE_STATS);
    };
    register_handler("GameWelfareManager", "Stats", notify);
    register_handler("GameAccumulateManger", "Stats", notify);
    register_handler("GameAccumulateManger", "payDays", notify);
    register_handler("WelfareRecord", "LastTake", notify);
    const { GAME_DATA_SHOP, EXCHANGE_ITEM_CHANGE, SYSTEM_UNLOCK } = GameEventType;
    for (const event of [GAME_DATA_SHOP, EXCHANGE_ITEM_CHANGE, SYSTEM_UNLOCK, FrameEvent.TIME_HOURLY])
      Notifier.listen(event, notify, GameDataWelfares);
  }

  // The page

  static isPageAvailable(page: WelfaresWindowPageIdx) {
    const { openId, lock } = WelfaresPagecfg[page];
    return isRowEnabled(openId) && (!lock || SystemLock.isUnlock(lock));
  }

  static isCanOpenPrivilegeCard() {
    return (
      Welfares.isPageAvailable(WelfaresWindowPageIdx.PrivilegeCard) && GameDataPrivilegeCards.isFunctionOpen()
    );
  }

  static canShowEntrance() {
    if (!SystemInfo.showShop || !isRowEnabled(ENABLED_ROW) || !SystemLock.isUnlock(SystemTargetType.WELFARE))
      return false;
    return WelfaresPagecfg.some((_page, index) => Welfares.isPageAvailable(index));
  }

  // Daily specials

  static getDailySpecials() {
    return getProductsByLabel(getLabels().specials);
  }

  static getBundle(): Product | undefined {
    return getProductsByLabel(getLabels().bundle)[0];
  }

  /** `fix` is the bundle, `list` its content: each special once for each day. */
  static getCfgs() {
    const specials = Welfares.getDailySpecials();
    return { list: Array<Product[]>(BUNDLE_DAYS).fill(specials).flat(), fix: Welfares.getBundle() };
  }

  static isBuyAllDaily() {
    const bundle = Welfares.getBundle();
    return bundle !== undefined && ShopData.canBuyProduct(bundle.productId);
  }

  /** Whether the player owns the bundle, so that the specials can be claimed for free. */
  static hasBundle() {
    const bundle = Welfares.getBundle();
    return bundle !== undefined && hasBought(bundle);
  }

  static canTakeDaily({ ID }: Product) {
    const dayStart = TimeUtils.getResetTimeStamp() / TIME_ONE_SEC - TIME_ONE_DAY_SEC;
    return Welfares.hasBundle() && (getPlayerRecord().welfareManager.Stats.get(ID)?.LastTake ?? 0) < dayStart;
  }

  static isDailyDiscountRed() {
    if (!Welfares.isPageAvailable(WelfaresWindowPageIdx.DailyDiscount)) return false;
    return isGiftLeft(findGift("welfare")) || Welfares.getDailySpecials().some(Welfares.canTakeDaily);
  }

  static takeDailyGifts(specials: readonly Product[]) {
    return claimGifts(
      "TakeDaily",
      specials.filter(Welfares.canTakeDaily).map(({ ID }) => ID),
    );
  }

  // Days on which the player has paid

  static getSteps(): Step[] {
    const { round } = getPlayerRecord().accumulateMgr;
    return Object.values(ConfigLoad.AccumulateChargeConfigData.getAll()).filter((row) => row.round === round);
  }

  /** Returns the state of a step. The nth step requires n days with a purchase. */
  static getStepStatus(step: Step) {
    const { Stats, payDays } = getPlayerRecord().accumulateMgr;
    if (Stats.get(step.ID)?.LastTake) return AccumulateStatus.hasTaken;
    const day = Welfares.getSteps().findIndex(({ ID }) => ID === step.ID) + 1;
    return day <= payDays ? AccumulateStatus.canTake : AccumulateStatus.notCompelte;
  }

  static isRechargeRed() {
    if (!Welfares.isPageAvailable(WelfaresWindowPageIdx.Accumulate)) return false;
    const isClaimable = (step: Step) => Welfares.getStepStatus(step) === AccumulateStatus.canTake;
    return isGiftLeft(findGift("accumulate")) || Welfares.getSteps().some(isClaimable);
  }

  static takeStep({ ID }: Step) {
    return claimGifts("TakeAccumulate", [ID]);
  }
}

const Welfares = GameDataWelfares;

bus.setModule("GameDataWelfares", GameDataWelfares);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataWelfares: typeof GameDataWelfares;
  }
}
