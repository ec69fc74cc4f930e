import { clock } from "#engine/clock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { Timer } from "#scripts/client_core/time/timer";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";

/**
 * Covers the hall with a dark screen when it hasn't been touched for a while, if the player has enabled this.
 * The battle goes on behind it.
 */
export class PowerSavingControl {
  private static readonly instance = new PowerSavingControl();

  static {
    // The hall reports touches to the module of this name. The timer starts with the first fight, because the
    // screen can't open before.
    bus.setModule("power_saving_control", PowerSavingControl.instance);
    Notifier.listen(FightEventType.BEGIN, () => PowerSavingControl.getInstance(), PowerSavingControl, true);
  }

  /** Returns the only instance. The first call starts its timer. */
  static getInstance() {
    const { instance } = PowerSavingControl;
    if (!instance.isTimerInited) instance.start();
    return instance;
  }

  isTimerInited = false;
  /** Time of the last touch, in milliseconds of device time. */
  lastTouchTime = 0;
  /** Milliseconds without a touch before the power-saving screen opens; 0 for never. */
  powerSavingTime = 180 * TIME_ONE_SEC;
  /** 1 if the player wants the power-saving screen to open automatically. */
  canSaving = 0;
  private _isOpenWindow = false;

  get isOpenWindow() {
    return this._isOpenWindow;
  }

  set isOpenWindow(isOpen: boolean) {
    this._isOpenWindow = isOpen;
    // Closing the power-saving screen counts as a touch.
    if (!isOpen) this.updateTouchTime();
  }

  updateTouchTime() {
    this.lastTouchTime = clock.now();
  }

  /** Sets whether the power-saving screen opens automatically. Defaults to the player's stored setting. */
  updateSaving(value = Number(core.Storage.getItem(`power_saving_${UserInfo.playerId}`, 0))) {
    this.canSaving = value;
  }

  /**
   * Opens the power-saving screen, but only during the main line, because other fights need the player.
   * Returns whether it opened.
   */
  openWindow() {
    const { _cur_fight_id } = GameDataPlayer.getGamePlayer() as { _cur_fight_id?: number };
    if (_cur_fight_id !== AppConst.MainFieldType) return false;
    openWindow("power_saving_window");
    this.isOpenWindow = true;
    return true;
  }

  startCheckTimer() {
    if (this.isTimerInited) return;
    this.isTimerInited = true;
    Timer.setTimer(this, this.check, 1, undefined, 1);
  }

  stopCheckTimer() {
    this.isTimerInited = false;
    Timer.cancelTimer(this, this.check);
  }

  private start() {
    this.updateTouchTime();
    this.updateSaving();
    this.startCheckTimer();
    this.powerSavingTime = SystemInfo.powerSavingTime * TIME_ONE_SEC;
  }

  private check() {
    if (this.isOpenWindow || !this.canSaving || !this.powerSavingTime) return;
    if (clock.now() - this.lastTouchTime >= this.powerSavingTime) this.openWindow();
  }
}

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    power_saving_control: PowerSavingControl;
  }
}
