import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { FIRST_RECHARGE_STORE_IDS } from "#scripts/game_data/rules/shop_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";

@regSysConfig("GameDataFirstMultiRecharge")
class MultiRechargeSettings {
  closeFirstMultiRecharge = false;
}

/** Days after the purchase on which a tier pays a reward. */
const PAYING_DAYS = [0, 1, 2];
const TAG = "[FirstMultiRecharge]";
/** Row of `GlobalConfigData`: last server whose hall keeps the first icon for all tiers. */
const LAST_OLD_SERVER_ROW = 8000005;
/** Default for the value in `LAST_OLD_SERVER_ROW`. */
const DEFAULT_LAST_OLD_SERVER = 4;

/**
 * Row of `GlobalConfigData`: the periods in which the accounts of two groups were created, joined by ";".
 * Only these groups are offered the tiers.
 */
const ACCOUNT_PERIODS_ROW = 12046;
/** Row of `GlobalConfigData`: the last digits of the player IDs in both groups, joined by ";". */
const ID_DIGITS_ROW = 12045;

function getGroupValues(row: number, group: number) {
  const text = ConfigLoad.GlobalConfigData?.getString(row).split(";")[group];
  return text?.split(",") ?? [];
}

function isAccountInPeriod(group: number) {
  const [start, end] = getGroupValues(ACCOUNT_PERIODS_ROW, group);
  if (!start || !end) return false;
  const createdAt = Number(getPlayerRecord().timeManger?.CreateTime ?? 0);
  return createdAt >= ServerTime.getTimeStampByDate(start) && createdAt <= ServerTime.getTimeStampByDate(end);
}

const hasGroupDigit = (group: number, roleId: string) =>
  getGroupValues(ID_DIGITS_ROW, group).includes(roleId.slice(-1));

export type TierDay = TableRow<"MultiRechargeConfigData">;

/** The catalog. Looked up at runtime, because the catalog uses this class as well. */
const getShop = () => bus.ShopData;
const getTierRows = () => Object.values(ConfigLoad.MultiRechargeConfigData.getAll());
const notifyRewardsChanged = () => Notifier.trigger(GameEventType.MULTI_REWARDS_CHANGE);

/** Key in the device's storage. Its value is 1 until the tier's tab is opened. */
const getVisitKey = (productId: string) =>
  `redpoint${getPlayerRecord().PlayerUid}${getShop().getProductInfo(productId)?.ID ?? ""}`;

/**
 * The first recharge in tiers: each is bought once and pays on three days. Only some accounts are offered the
 * tiers; the others get a single pack.
 */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export class gamedata_first_multi_recharge {
  /** Index of the tier that a victory has unlocked last. Unless it is 0, the window opens with this tier. */
  static index = 0;

  static init() {
    Notifier.listen(GameEventType.POP_WINDOW_START, Tiers.collectWindow, Tiers);
    if (SystemInfo.closeFirstMultiRecharge) return;
    register_handler("GameMultiRechargeMgr", "MultiRechargeItems", Tiers.rechargeMapChange);
    // Check every hour, because the rewards of later days become available without a message from the server.
    Notifier.listen(FrameEvent.TIME_HOURLY, notifyRewardsChanged, Tiers);
  }

  static rechargeMapChange() {
    notifyRewardsChanged();
    Notifier.trigger(GameEventType.FIRST_RECHARGE_ENTRANCE);
  }

  // Products

  /** IDs of the tiers' products, in tier order. */
  static getMultiFirRechargeProducts() {
    const rows = FIRST_RECHARGE_STORE_IDS.flatMap((shelf) => getShop().getProductsByStoreId(shelf));
    return rows.sort((a, b) => a.priority - b.priority).map(({ productId }) => productId);
  }

  static getProductInfo(productId: string) {
    return getShop().getProductInfo(productId);
  }

  static getMultiCfgByPid(productId: string): TierDay | null {
    return Tiers.getMultiType(productId)[0] ?? null;
  }

  /** Returns the table rows of a tier, one for each day. */
  static getMultiType(productId: string) {
    return getTierRows().filter((row) => row.ProductId === productId);
  }

  static createItemList(productId: string) {
    return Tiers.getMultiType(productId);
  }

  static initSplitRewards(rewards: string) {
    return rewards.split(",");
  }

  static isAllProductsBuyed() {
    return Tiers.getMultiFirRechargeProducts().every((id) => getShop().getProductBuyCount(id) > 0);
  }

  // The player's purchases

  static getMultiRechargeMgr() {
    return getPlayerRecord().ActivityManager.MultiRechargeMgr.MultiRechargeItems;
  }

  static getMultiRechargeMgrMsg() {
    return Tiers.getMultiRechargeMgr().values();
  }

  /**
   * By day, 1 for a claimed reward and 0 for an unclaimed one. Undefined if the tier isn't offered, null for
   * an unknown product.
   */
  static getReceiveDays(productId: string): number[] | null | undefined {
    const product = getShop().getProductInfo(productId);
    if (product) return Tiers.getMultiRechargeMgr().get(product.ID)?.ReceiveDays.values();
    Log.e(TAG, `${productId} is error`);
    return null;
  }

  static getReceiveTime(rowId: number): number[] {
    return Tiers.getMultiRechargeMgr().get(rowId)?.ReceiveTime.values() ?? [];
  }

  /** When the tier was bought, in seconds; 0 or null before the purchase. */
  static getUnLockTime(productId: string) {
    const rowId = getShop().getProductInfo(productId)?.ID ?? 0;
    return Tiers.getMultiRechargeMgr().get(rowId)?.UnLockTime ?? null;
  }

  static isRecived(productId: string, day: number) {
    return Boolean(Tiers.getReceiveDays(productId)?.[day]);
  }

  /** Whether the day of the reward has come. The reward may be claimed already. */
  static canGet(productId: string, day: number) {
    const boughtAt = Tiers.getUnLockTime(productId);
    if (!boughtAt || getShop().canBuyProduct(productId)) return false;
    // At least 0, because the local clock may be behind the server that stored the time.
    const passedSeconds = Math.max(0, ServerTime.getServerTimeMS() / 1000 - boughtAt);
    return passedSeconds >= TIME_ONE_DAY_SEC * day;
  }

  /** Whether a reward can be claimed now. */
  static togCanGet(productId: string) {
    return PAYING_DAYS.some((day) => Tiers.canGet(productId, day) && !Tiers.isRecived(productId, day));
  }

  /** Whether a reward is still unclaimed, including those of later days. */
  static CanGet(productId: string) {
    return PAYING_DAYS.some((day) => !Tiers.isRecived(productId, day));
  }

  /** Returns 1 until the tier's tab is opened, then 0. */
  static togFirstTime(productId: string) {
    return Number(core.Storage.getItem(getVisitKey(productId), 1));
  }

  /** Called when the tier's tab is opened. */
  static markVisited(productId: string) {
    core.Storage.setItem(getVisitKey(productId), 0);
    notifyRewardsChanged();
  }

  /**
   * Whether the tab has a badge: a reward is due, or the tab was never opened, even if its tier is still
   * locked. A completed tier has none.
   */
  static isTabRed(productId: string) {
    const isLeft = Tiers.isMultiRechargeOpen() && Tiers.CanGet(productId);
    return Tiers.togCanGet(productId) || (isLeft && Tiers.togFirstTime(productId) !== 0);
  }

  static checkCanGet() {
    return Tiers.getMultiFirRechargeProducts().some(Tiers.isTabRed);
  }

  static checkIsRed() {
    return Tiers.checkCanGet();
  }

  /** Whether there is anything left to buy or to claim. */
  static checkCanGetReward() {
    const offeredCount = Tiers.getMultiRechargeMgr().size;
    for (const [tier, productId] of Tiers.getMultiFirRechargeProducts().entries()) {
      if (offeredCount <= tier) return true;
      const days = Tiers.getReceiveDays(productId);
      if (!days) return false;
      if (days.length === 0 || days.includes(0)) return true;
    }
    return false;
  }

  // Opening the window

  static canShowEntrance() {
    return Tiers.checkCanGetReward() && Tiers.isMultiRechargeOpen() && Tiers.getMultiRechargeMgr().size > 0;
  }

  /**
   * Whether winning the stage unlocks a tier, with which the window then opens. Always false without
   * `mayPop`.
   */
  static checkPopWindow(stageId: number | string, mayPop = false) {
    const stages =
      SystemLock.getLockInfo(SystemTargetType.FIRST_MULTI_RECHARGE)?.UnlockCondition.split(";") ?? [];
    const products = Tiers.getMultiFirRechargeProducts();
    const tier = stages.findIndex(
      (stage, index) =>
        mayPop && stage.split(":")[1] === String(stageId) && getShop().canBuyProduct(products[index] ?? ""),
    );
    if (tier >= 0) Tiers.index = tier;
    return tier >= 0;
  }

  static popWindow() {
    openWindow("first_multi_recharge_window");
  }

  private static canOffer() {
    const canBuy = () => Tiers.getMultiFirRechargeProducts().some((id) => getShop().canBuyProduct(id));
    return (
      Boolean(SystemInfo.showShop) &&
      !SystemInfo.closeFirstMultiRecharge &&
      Tiers.isMultiRechargeOpen() &&
      Tiers.canShowEntrance() &&
      canBuy()
    );
  }

  /** Opens the window, unless all tiers have been bought since it was queued. */
  static showPopup() {
    if (Tiers.canOffer()) Tiers.popWindow();
  }

  static collectWindow() {
    registerLoginPopup("firstrecharge", Tiers.canOffer, Tiers.popWindow);
  }

  /** Whether the hall's icon changes after the second tier, as it does on newer servers. */
  static isVadaDaVevFirstMulti() {
    const last = ConfigLoad.GlobalConfigData?.getInt(LAST_OLD_SERVER_ROW) || DEFAULT_LAST_OLD_SERVER;
    return Number(UserInfo.serverId) > last;
  }

  static isShowVadadavevIcon() {
    const second = Tiers.getMultiFirRechargeProducts()[1];
    return Tiers.isVadaDaVevFirstMulti() && second !== undefined && getShop().getProductBuyCount(second) > 0;
  }

  // Conditions for the offer

  static checkNewABTime() {
    return isAccountInPeriod(0);
  }

  static checkNewRoleId() {
    return hasGroupDigit(0, String(UserInfo.roleId ?? ""));
  }

  static checkABTime() {
    return isAccountInPeriod(1);
  }

  static checkRoleId() {
    return hasGroupDigit(1, String(UserInfo.roleId ?? 0));
  }

  static isMultiRechargeOpen() {
    const { checkNewABTime, checkNewRoleId, checkABTime, checkRoleId } = Tiers;
    return (checkNewABTime() && checkNewRoleId()) || (checkABTime() && checkRoleId());
  }
}

const Tiers = gamedata_first_multi_recharge;

bus.setModule("gamedata_first_multi_recharge", gamedata_first_multi_recharge);

export { gamedata_first_multi_recharge as default };

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_first_multi_recharge: typeof gamedata_first_multi_recharge;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends MultiRechargeSettings {}
}
