import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_DAY_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { claimGifts } from "#scripts/commons/shop/claim";
import { GameDataPrivilegeCards } from "#scripts/commons/shop/gamedata_privilege_cards";
import { giftAt, isGiftLeft } from "#scripts/commons/shop/gifts";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { WelfaresWindowPageIdx } from "#scripts/global/facts/game_enums";
import { GameEventType } from "#scripts/global/facts/game_event";
import { SystemTargetType } from "#scripts/global/facts/system_target_type";

@regSysConfig("GameDataWelfares")
class WelfareSettings {
  /** Daily specials bring a currency of their own, with a shop for it and an offer of all of them together. */
  hwDailyDisCount = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends WelfareSettings {}
}

/** The pages in the order of their tabs: the row of `GlobalConfigData` that switches each on, and what unlocks it. */
export const WelfaresPagecfg: readonly { openId: number; lock: string }[] = [
  { openId: 11, lock: SystemTargetType.WELFARE },
  { openId: 12, lock: SystemTargetType.WELFARE },
  { openId: 10, lock: SystemTargetType.WELFARE },
  { openId: 16, lock: SystemTargetType.Privilege },
];

/** How far a step of a recharge event is. */
export enum AccumulateStatus {
  notCompelte = 0,
  canTake = 1,
  hasTaken = 2,
}

export type Step = TableRow<"AccumulateChargeConfigData">;

/** Row of `GlobalConfigData`: the whole welfare page. */
const SWITCH = 9;
const SHELF = 5;
/** Where the bundle and the specials stand on the shelf; the second pair brings the currency too. */
const USUAL = { bundle: 1, specials: 2 };
const WITH_CURRENCY = { bundle: 3, specials: 4 };
/** So long the bundle replaces the specials. */
const BUNDLE_DAYS = 7;

const record = () => GameDataPlayer.getGamePlayer();
const isOn = (row: number) => ConfigLoad.GlobalConfigData.getInt(row) !== 0;

function productsAt(label: number): Product[] {
  const rows = ShopData.getProductsByStoreId(SHELF).filter((row) => row.labelID === label);
  return rows.flatMap(({ productId }) => ShopData.getProductInfo(productId) ?? []);
}

const hasBought = ({ productId }: Product) => ShopData.getProductBuyCount(productId) > 0;

/** Whoever has paid for a bundle gets all of its days, whatever is sold meanwhile. */
const labels = () =>
  [USUAL, WITH_CURRENCY].find(({ bundle }) => productsAt(bundle).some(hasBought)) ??
  (SystemInfo.hwDailyDisCount ? WITH_CURRENCY : USUAL);

/** The daily specials, and the gifts for days on which the player has paid for something. */
// biome-ignore lint/complexity/noStaticOnlyClass: others find it as a class
export class GameDataWelfares {
  static init() {
    const tell = () => {
      Notifier.trigger(GameEventType.WELFARE_UPDATE);
      Notifier.trigger(GameEventType.DAILY_DISCOUNT_STATS);
      Notifier.trigger(GameEventType.WELFARE_CUMULATIVE_RECHARGE_STATS);
    };
    register_handler("GameWelfareManager", "Stats", tell);
    register_handler("GameAccumulateManger", "Stats", tell);
    register_handler("GameAccumulateManger", "payDays", tell);
    register_handler("WelfareRecord", "LastTake", tell);
    const { GAME_DATA_SHOP, EXCHANGE_ITEM_CHANGE, SYSTEM_UNLOCK } = GameEventType;
    for (const event of [GAME_DATA_SHOP, EXCHANGE_ITEM_CHANGE, SYSTEM_UNLOCK, FrameEvent.TIME_HOURLY])
      Notifier.listen(event, tell, GameDataWelfares);
  }

  // The page

  static isPageOpen(page: WelfaresWindowPageIdx) {
    const { openId, lock } = WelfaresPagecfg[page];
    return isOn(openId) && (!lock || SystemLock.isUnlock(lock));
  }

  static isCanOpenPrivilegeCard() {
    return (
      Welfares.isPageOpen(WelfaresWindowPageIdx.PrivilegeCard) && GameDataPrivilegeCards.isFunctionOpen()
    );
  }

  static canShowEntrance() {
    if (!SystemInfo.showShop || !isOn(SWITCH) || !SystemLock.isUnlock(SystemTargetType.WELFARE)) return false;
    return WelfaresPagecfg.some((_page, index) => Welfares.isPageOpen(index));
  }

  // Daily specials

  static getDailySpecials() {
    return productsAt(labels().specials);
  }

  static getBundle(): Product | undefined {
    return productsAt(labels().bundle)[0];
  }

  /** `fix` is the offer of all specials together, `list` what it stands for: each special of each of its days. */
  static getCfgs() {
    const specials = Welfares.getDailySpecials();
    return { list: Array<Product[]>(BUNDLE_DAYS).fill(specials).flat(), fix: Welfares.getBundle() };
  }

  static isBuyAllDaily() {
    const bundle = Welfares.getBundle();
    return bundle !== undefined && ShopData.canBuyProduct(bundle.productId);
  }

  /** The player has the bundle: the specials are there for the taking. */
  static hasBundle() {
    const bundle = Welfares.getBundle();
    return bundle !== undefined && hasBought(bundle);
  }

  static canTakeDaily({ ID }: Product) {
    const dayStart = TimeUtils.getResetTimeStamp() / TIME_ONE_SEC - TIME_ONE_DAY_SEC;
    return Welfares.hasBundle() && (record().welfareManager.Stats.get(ID)?.LastTake ?? 0) < dayStart;
  }

  static isDailyDiscountRed() {
    if (!Welfares.isPageOpen(WelfaresWindowPageIdx.DailyDiscount)) return false;
    return isGiftLeft(giftAt("welfare")) || Welfares.getDailySpecials().some(Welfares.canTakeDaily);
  }

  static takeDaily(specials: readonly Product[]) {
    return claimGifts(
      "TakeDaily",
      specials.filter(Welfares.canTakeDaily).map(({ ID }) => ID),
    );
  }

  // Days on which the player has paid

  static getSteps(): Step[] {
    const { round } = record().accumulateMgr;
    return Object.values(ConfigLoad.AccumulateChargeConfigData.getAll()).filter((row) => row.round === round);
  }

  /** Each step waits for one more day. */
  static getStepStatus(step: Step) {
    const { Stats, payDays } = record().accumulateMgr;
    if (Stats.get(step.ID)?.LastTake) return AccumulateStatus.hasTaken;
    const day = Welfares.getSteps().findIndex(({ ID }) => ID === step.ID) + 1;
    return day <= payDays ? AccumulateStatus.canTake : AccumulateStatus.notCompelte;
  }

  static isRechargeRed() {
    if (!Welfares.isPageOpen(WelfaresWindowPageIdx.Accumulate)) return false;
    const isWaiting = (step: Step) => Welfares.getStepStatus(step) === AccumulateStatus.canTake;
    return isGiftLeft(giftAt("accumulate")) || Welfares.getSteps().some(isWaiting);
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
