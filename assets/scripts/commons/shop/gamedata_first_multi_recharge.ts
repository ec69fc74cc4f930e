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
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/facts/game_event";
import { SystemTargetType } from "#scripts/global/facts/system_target_type";
import { offerGreeting } from "#scripts/global/windows/offer_greeting";
import { openWindow } from "#scripts/global/windows/open_window";

@regSysConfig("GameDataFirstMultiRecharge")
class MultiRechargeSettings {
  closeFirstMultiRecharge = false;
}

/** The tiers stand on one of these shelves, by the player's server. */
const SHELVES = [11, 14];
/** A tier pays on so many days, the first of which is that of the purchase. */
const DAYS = [0, 1, 2];
const TAG = "[FirstMultiRecharge]";
/** The last server whose hall keeps the first icon for all tiers. */
const LAST_OLD_SERVER = 8000005;
const USUAL_LAST_OLD_SERVER = 4;

/** Two groups each, joined by ";": when accounts were made, and on which digits their ids end. */
const WINDOWS = 12046;
const DIGITS = 12045;

function groupOf(row: number, group: number) {
  const text = ConfigLoad.GlobalConfigData?.getString(row).split(";")[group];
  return text?.split(",") ?? [];
}

function isMadeIn(group: number) {
  const [start, end] = groupOf(WINDOWS, group);
  if (!start || !end) return false;
  const made = Number(GameDataPlayer.getGamePlayer().timeManger?.CreateTime ?? 0);
  return made >= ServerTime.getTimeStampByDate(start) && made <= ServerTime.getTimeStampByDate(end);
}

const endsOn = (group: number, roleId: string) => groupOf(DIGITS, group).includes(roleId.slice(-1));

export type TierDay = TableRow<"MultiRechargeConfigData">;

/** The catalogue asks this class in turn, so neither may need the other while it loads. */
const shop = () => bus.ShopData;
const player = () => GameDataPlayer.getGamePlayer();
const tierRows = () => Object.values(ConfigLoad.MultiRechargeConfigData.getAll());
const tellRewards = () => Notifier.trigger(GameEventType.MULTI_REWARDS_CHANGE);

/** On this device: the tier's tab waits for its first visit. */
const visitKey = (productId: string) =>
  `redpoint${player().PlayerUid}${shop().getProductInfo(productId)?.ID ?? ""}`;

/**
 * The first recharge in tiers: each is bought once and pays on three days. Some accounts are offered it, all others
 * get a single pack.
 */
// biome-ignore lint/complexity/noStaticOnlyClass: others find it as a class
export class gamedata_first_multi_recharge {
  /** The tier, from 0, that the last victory over a stage has opened. */
  static index = 0;

  static init() {
    Notifier.listen(GameEventType.POP_WINDOW_START, Tiers.collectWindow, Tiers);
    if (SystemInfo.closeFirstMultiRecharge) return;
    register_handler("GameMultiRechargeMgr", "MultiRechargeItems", Tiers.rechargeMapChange);
    // The rewards of later days come by themselves.
    Notifier.listen(FrameEvent.TIME_HOURLY, tellRewards, Tiers);
  }

  static rechargeMapChange() {
    tellRewards();
    Notifier.trigger(GameEventType.FIRST_RECHARGE_ENTRANCE);
  }

  // Products

  /** In the order of the tiers. */
  static getMultiFirRechargeProducts() {
    const rows = SHELVES.flatMap((shelf) => shop().getProductsByStoreId(shelf));
    return rows.sort((a, b) => a.priority - b.priority).map(({ productId }) => productId);
  }

  static getProductInfo(productId: string) {
    return shop().getProductInfo(productId);
  }

  static getMultiCfgByPid(productId: string): TierDay | null {
    return Tiers.getMultiType(productId)[0] ?? null;
  }

  /** One row a day. */
  static getMultiType(productId: string) {
    return tierRows().filter((row) => row.ProductId === productId);
  }

  static createItemList(productId: string) {
    return Tiers.getMultiType(productId);
  }

  static initSplitRewards(rewards: string) {
    return rewards.split(",");
  }

  static isAllProductsBuyed() {
    return Tiers.getMultiFirRechargeProducts().every((id) => shop().getProductBuyCount(id) > 0);
  }

  // What the player has of them

  static getMultiRechargeMgr() {
    return player().ActivityManager.MultiRechargeMgr.MultiRechargeItems;
  }

  static getMultiRechargeMgrMsg() {
    return Tiers.getMultiRechargeMgr().values();
  }

  /** By day; nothing while the tier is not on offer, null for a product that nobody sells. */
  static getReceiveDays(productId: string): number[] | null | undefined {
    const product = shop().getProductInfo(productId);
    if (product) return Tiers.getMultiRechargeMgr().get(product.ID)?.ReceiveDays.values();
    Log.e(TAG, `${productId} is error`);
    return null;
  }

  static getReceiveTime(rowId: number): number[] {
    return Tiers.getMultiRechargeMgr().get(rowId)?.ReceiveTime.values() ?? [];
  }

  /** When the tier was bought, in seconds; 0 before. */
  static getUnLockTime(productId: string) {
    const rowId = shop().getProductInfo(productId)?.ID ?? 0;
    return Tiers.getMultiRechargeMgr().get(rowId)?.UnLockTime ?? null;
  }

  static isRecived(productId: string, day: number) {
    return Boolean(Tiers.getReceiveDays(productId)?.[day]);
  }

  /** The day has come, whether or not its reward was claimed. */
  static canGet(productId: string, day: number) {
    const bought = Tiers.getUnLockTime(productId);
    if (!bought || shop().canBuyProduct(productId)) return false;
    // On a slow line the clock here lags behind the one that has written this down.
    const passed = Math.max(0, ServerTime.getServerTimeMS() / 1000 - bought);
    return passed >= TIME_ONE_DAY_SEC * day;
  }

  /** A reward waits. */
  static togCanGet(productId: string) {
    return DAYS.some((day) => Tiers.canGet(productId, day) && !Tiers.isRecived(productId, day));
  }

  /** A reward is left, now or on a later day. */
  static CanGet(productId: string) {
    return DAYS.some((day) => !Tiers.isRecived(productId, day));
  }

  /** 1 until the tier's tab was opened. */
  static togFirstTime(productId: string) {
    return Number(core.Storage.getItem(visitKey(productId), 1));
  }

  /** Its tab has been opened. */
  static visit(productId: string) {
    core.Storage.setItem(visitKey(productId), 0);
    tellRewards();
  }

  /** A reward waits, or a tab that was never opened, also one that is still to come. What is done has none any more. */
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

  /** Something is left to buy or to claim. */
  static checkCanGetReward() {
    const offered = Tiers.getMultiRechargeMgr().size;
    for (const [tier, productId] of Tiers.getMultiFirRechargeProducts().entries()) {
      if (offered <= tier) return true;
      const days = Tiers.getReceiveDays(productId);
      if (!days) return false;
      if (days.length === 0 || days.includes(0)) return true;
    }
    return false;
  }

  // Ways to the window

  static canShowEntrance() {
    return Tiers.checkCanGetReward() && Tiers.isMultiRechargeOpen() && Tiers.getMultiRechargeMgr().size > 0;
  }

  /** Whether the victory over a stage opens a tier; the window then starts with it. */
  static checkPopWindow(stageId: number | string, mayPop = false) {
    const stages =
      SystemLock.getLockInfo(SystemTargetType.FIRST_MULTI_RECHARGE)?.UnlockCondition.split(";") ?? [];
    const products = Tiers.getMultiFirRechargeProducts();
    const tier = stages.findIndex(
      (stage, index) =>
        mayPop && stage.split(":")[1] === String(stageId) && shop().canBuyProduct(products[index] ?? ""),
    );
    if (tier >= 0) Tiers.index = tier;
    return tier >= 0;
  }

  static popWindow() {
    openWindow("first_multi_recharge_window");
  }

  private static canOffer() {
    const canBuy = () => Tiers.getMultiFirRechargeProducts().some((id) => shop().canBuyProduct(id));
    return (
      !SystemInfo.closeFirstMultiRecharge &&
      Tiers.isMultiRechargeOpen() &&
      Tiers.canShowEntrance() &&
      canBuy()
    );
  }

  /** For when its turn has come: all may have been bought meanwhile. */
  static present() {
    return Tiers.canOffer() && Tiers.popWindow();
  }

  static collectWindow() {
    offerGreeting("firstrecharge", Tiers.canOffer, Tiers.popWindow);
  }

  /** On newer servers the hall's icon changes after the second tier. */
  static isVadaDaVevFirstMulti() {
    const last = ConfigLoad.GlobalConfigData?.getInt(LAST_OLD_SERVER) || USUAL_LAST_OLD_SERVER;
    return Number(UserInfo.serverId) > last;
  }

  static isShowVadadavevIcon() {
    const second = Tiers.getMultiFirRechargeProducts()[1];
    return Tiers.isVadaDaVevFirstMulti() && second !== undefined && shop().getProductBuyCount(second) > 0;
  }

  // Who is offered the tiers

  static checkNewABTime() {
    return isMadeIn(0);
  }

  static checkNewRoleId() {
    return endsOn(0, String(UserInfo.roleId ?? ""));
  }

  static checkABTime() {
    return isMadeIn(1);
  }

  static checkRoleId() {
    return endsOn(1, String(UserInfo.roleId ?? 0));
  }

  static isMultiRechargeOpen() {
    const { checkNewABTime, checkNewRoleId, checkABTime, checkRoleId } = Tiers;
    return (checkNewABTime() && checkNewRoleId()) || (checkABTime() && checkRoleId());
  }
}

const Tiers = gamedata_first_multi_recharge;

bus.setModule("gamedata_first_multi_recharge", gamedata_first_multi_recharge);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_first_multi_recharge: typeof gamedata_first_multi_recharge;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends MultiRechargeSettings {}
}
