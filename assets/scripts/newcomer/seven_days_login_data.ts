import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { regActivityListData } from "#scripts/commons/events/act_client_config";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityMultiData } from "#scripts/game_data/activities/activity_multi_data";
import { claim } from "#scripts/game_data/claim";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityType, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";

type Present = TableRow<"SevenDaysLoginData">;

@regEvent("SevenDaysLoginData")
class SevenDaysLoginEvents {
  SevenDaysLoginRewardRecordChange: EventName;
}

/** A present for each of seven days with a login. The player's record says which can be claimed. */
export class _SevenDaysLoginData extends ActivityMultiData {
  override activityType = ActivityType.SevenDaysLogin;
  override lock = SystemTargetType.SevenDaysLogin;
  SevenDaysLoginData = new ConfigData<Present>();
  private configs: Present[] | undefined = undefined;

  override init() {
    super.init();
    register_handler("GameLoginSignManager", "Record", () => this.onRecordChange());
    register_handler("GameLoginSignManager", "ActId", () => this.checkActState());
    Notifier.listen(GameEventType.POP_WINDOW_START, this.registerPopup, this);
    subscribeToTables(this, ["SevenDaysLoginData"], this.onTablesLoaded);
  }

  override initData() {
    super.initData();
    this.configs = undefined;
    this.updateBadge();
  }

  /** Returns the ID of the event's run that the player takes part in, or 0 for none. */
  getValidActID() {
    return this.loginRecord?.ActId ?? 0;
  }

  override isOpenById(id: number) {
    return id === this.getValidActID() && super.isOpenById(id);
  }

  onActOpenStateChange() {
    this.initConfig();
  }

  /** Returns the presents of the player's run of the event, in order of the days. */
  getConfigs() {
    return this.configs ?? this.initConfig();
  }

  /** `index` is 0 for the first day. */
  getConfigByDay(index: number): Present | undefined {
    const configs = this.getConfigs();
    if (configs.length === 0) Log.e("[SevenDaysLoginData]", "no rewards for edition", this.getValidActID());
    return configs[index];
  }

  getDayState(index: number): RewardStatus {
    return this.loginRecord?.Record.get(index + 1)?.State ?? RewardStatus.UnDone;
  }

  isHaveCanReceives() {
    return Boolean(this.loginRecord?.Record.values().some(({ State }) => State === RewardStatus.CanRecevie));
  }

  /** Claims all presents that are available. */
  requestReward() {
    return claim("LoginSignRewardGet");
  }

  showWindow() {
    openWindow("seven_days_login_window", {});
  }

  private get loginRecord() {
    return GameDataPlayer.getGamePlayer()?.LoginSignManager;
  }

  private initConfig() {
    const edition = this.getValidActID();
    this.configs = Object.values(this.SevenDaysLoginData.getAll())
      .filter(({ mark }) => mark === edition)
      .sort((a, b) => a.unlockDay - b.unlockDay);
    return this.configs;
  }

  private onRecordChange() {
    this.updateBadge();
    Notifier.trigger(GameEventType.SevenDaysLoginRewardRecordChange);
  }

  private updateBadge() {
    RedDotSystem.getInstance().setRedDot(RedDotKey.SevenDaysLogin, this.isHaveCanReceives());
  }

  private registerPopup() {
    registerLoginPopup(
      "SevenDaysLogin",
      () => this.isHaveCanReceives(),
      () => this.showWindow(),
    );
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.SevenDaysLoginData = new ConfigData(tables.SevenDaysLoginData);
    this.configs = undefined;
  }
}

export const SevenDaysLoginData = new _SevenDaysLoginData();

SevenDaysLoginData.init();
bus.setModule("seven_days_login_data", SevenDaysLoginData);
regActivityListData(ActivityType.SevenDaysLogin, {
  show_cb: [SevenDaysLoginData.isOpenById, SevenDaysLoginData],
  red_dot_key: RedDotKey.SevenDaysLogin,
  time_cb: [SevenDaysLoginData.getActTimeData, SevenDaysLoginData],
  jump_cb: [SevenDaysLoginData.showWindow, SevenDaysLoginData],
});

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends SevenDaysLoginEvents {}
}

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    seven_days_login_data: _SevenDaysLoginData;
  }
}
