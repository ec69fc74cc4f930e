import type { Component } from "#engine/component";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { isGuiding } from "#scripts/commons/guide/is_guiding";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { gamedata_first_multi_recharge } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { register_handler, unregister_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { parseReward } from "#scripts/global/items/reward_entry";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import "#scripts/commons/shop/offer_switches";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { sendMessage } from "#scripts/protocol/send_message";

@regSysConfig("GameDataFirstRecharge")
class FirstRechargeSettings {
  closeFirstRecharge = false;
}

export const FirstRechargeProduct = "H5_P20551_XGSC";

/**
 * `GlobalConfigData` row with the period of an A/B test: accounts created in it unlock the pack at different
 * times.
 */
const AB_TEST_PERIOD_ROW = 10027;
const WINDOW_NAME = "first_recharge_window";
/**
 * Number of hints to the pack after which defeats no longer report one to the server. Opening the pack's
 * window automatically also counts as a hint.
 */
const MAX_HINTS = 3;

/** The stage of a fight that has ended. */
interface EndedFight {
  Type?: number;
  BossFieldID?: number;
}

const getFirstRechargeRecord = () => GameDataPlayer.getGamePlayer().FirstRechargeManager;
const getGloopKey = () => `FirstRechargeRole${UserInfo.roleId}`;
const reportHint = () => sendMessage("FirstRechargePatFace");
const notifyEntrance = () => Notifier.trigger(GameEventType.FIRST_RECHARGE_ENTRANCE);

/** Handbook entry of the gloop in the pack. */
export function findPackGloop() {
  const [first] = ShopData.getProductInfo(FirstRechargeProduct)?.content ?? [];
  return first ? ConfigLoad.GloopHandBookData.getDataByItemId(parseReward(first).item) : undefined;
}

/** The single pack for the first recharge, which includes a gloop. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export default class gamedata_first_recharge {
  private static _entrance: Component | undefined = undefined;
  private static _window: Component | null = null;

  /** Called with the new icon whenever the hall opens. The first call starts the offer. */
  static init(entrance: Component) {
    if (SystemInfo.closeFirstRecharge || !SystemInfo.showShop || Pack._entrance) return;
    Pack._entrance = entrance;
    register_handler("FirstRechargeManager", "IconTipShowCnt", notifyEntrance);
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, Pack.onBuySuccess, Pack);
    Notifier.listen(GameEventType.GAME_FIGHT_END, Pack.checkPop, Pack);
    Notifier.listen(GameEventType.POP_WINDOW_START, Pack.collectWindow, Pack);
    const gloop = Number(core.Storage.getItem(getGloopKey(), ""));
    if (gloop) GameDataRole.newGloop = gloop;
    Notifier.trigger(GameEventType.FIRST_RECHARGE_REDPOINT);
  }

  static checkABTime() {
    const [start, end] = ConfigLoad.GlobalConfigData.getString(AB_TEST_PERIOD_ROW).split(",");
    if (!start || !end) return false;
    const createTime = Number(GameDataPlayer.getGamePlayer().timeManger.CreateTime);
    return (
      createTime >= ServerTime.getTimeStampByDate(start) && createTime < ServerTime.getTimeStampByDate(end)
    );
  }

  static checkOpen() {
    if (SystemInfo.closeFirstRecharge) return false;
    const { FIRST_RECHARGE, FIRST_RECHARGEA, FIRST_RECHARGEB } = SystemTargetType;
    if (!Pack.checkABTime()) return SystemLock.isUnlock(FIRST_RECHARGE);
    const unlockKey = Number(UserInfo.roleId) % 2 === 1 ? FIRST_RECHARGEA : FIRST_RECHARGEB;
    return SystemLock.isUnlock(SystemLock.getLockInfo(unlockKey) ? unlockKey : FIRST_RECHARGE);
  }

  static isPopped() {
    return getFirstRechargeRecord().PatFaceFirstPop !== 0;
  }

  static canShowEntrance() {
    return ShopData.canBuyProduct(FirstRechargeProduct) && Pack.checkOpen();
  }

  static checkIcon() {
    notifyEntrance();
    return Pack.canShowEntrance();
  }

  static collectWindow() {
    // Don't replace the pop-up of the offer with three tiers, which is registered under the same name.
    if (gamedata_first_multi_recharge.isMultiRechargeOpen()) return;
    registerLoginPopup("firstrecharge", Pack.canShowEntrance, Pack.popWindow);
  }

  /**
   * Called after each fight. Opens the pack's window the first time. After the first few defeats on the main
   * line or against bosses, reports a hint to the server, which also updates the hall's icon.
   */
  static checkPop(reason: number, fight: EndedFight) {
    if (isGuiding() || !SystemInfo.showShop || !Pack.checkIcon()) return;
    if (gamedata_first_multi_recharge.isMultiRechargeOpen()) return;
    if (!Pack.isPopped()) GameDataPopWinds.queueOffer(Pack.presentPack);
    if (reason !== AppConst.EndReason.Lose) return;
    if (fight.Type !== AppConst.MainFieldType && !isBossStage(fight)) return;
    if (getFirstRechargeRecord().IconTipShowCnt < MAX_HINTS) reportHint();
  }

  /**
   * Shows the pack unless it was bought in the meantime. Not a closure, so that the queue recognizes it and
   * holds it only once.
   */
  private static presentPack() {
    if (!Pack.canShowEntrance()) return;
    Pack.popWindow();
    reportHint();
  }

  static popWindow() {
    // Check `isValid`, because the window doesn't report that it closes if all windows are destroyed
    // together.
    if (!Pack._window?.isValid) openWindow(WINDOW_NAME);
  }

  /** Called by the window when it opens, and with null when it closes. */
  static setWindow(window: Component | null) {
    Pack._window = window;
  }

  static onBuySuccess({ ProductId }: Purchase) {
    if (ProductId !== FirstRechargeProduct) return;
    const gloop = findPackGloop()?.ID ?? 0;
    core.Storage.setItem(getGloopKey(), gloop || "");
    GameDataRole.newGloop = gloop;
    Notifier.trigger(GameEventType.FIRST_RECHARGE_REDPOINT);
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hide", name: WINDOW_NAME });
    Pack.destroy();
    // Update the icon, which `destroy` has hidden, because it may already stand for the next offer.
    if (!ShopData.canBuyProduct(FirstRechargeProduct)) notifyEntrance();
  }

  static destroy() {
    if (Pack._entrance?.node?.isValid) Pack._entrance.node.active = false;
    Pack._entrance = undefined;
    unregister_handler("FirstRechargeManager", "IconTipShowCnt", notifyEntrance);
    Notifier.ignoreScope(Pack);
  }

  /**
   * Called when the player taps a gloop in the roster. The gloop from the pack then no longer counts as new.
   */
  static clearStorage() {
    core.Storage.setItem(getGloopKey(), "");
    Notifier.trigger(GameEventType.FIRST_RECHARGE_REDPOINT);
  }
}

const Pack = gamedata_first_recharge;

bus.setModule("gamedata_first_recharge", gamedata_first_recharge);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_first_recharge: typeof gamedata_first_recharge;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends FirstRechargeSettings {}
}
