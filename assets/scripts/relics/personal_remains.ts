import { Notifier } from "#scripts/client_core/events/notifier";
import { BusinessModuleCreate } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { addRequiredTables } from "#scripts/commons/start/subscribe_to_tables";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";

@regSysConfig("PersonalRemainsModuleClass")
class RelicSettings {
  /** 0 unlocks all types of relics immediately, on every server. */
  PersonalRemainsTime = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends RelicSettings {}
}

/** `GlobalConfigData` row with the last server on which all types are unlocked from the start. */
const LAST_SERVER_WITH_ALL_TYPES_ROW = 8000039;
/** Last server on which all types are unlocked from the start, if the table has no such row. */
const DEFAULT_LAST_SERVER_WITH_ALL_TYPES = 15;
const RELIC_TYPES = [1, 2, 3, 4, 5, 6, 7];
const RELICS_PER_TYPE = 4;

/**
 * Tells when the types of relics unlock. On newer servers, they unlock one after another. All times are in
 * seconds of server time.
 */
export class PersonalRemainsModuleClass extends BusinessModuleCreate("PersonalRemains") {
  RemainsUnlockData = new ConfigData<TableRow<"RemainsUnlockData">>();

  override onModuleInitStart() {
    super.onModuleInitStart();
    Notifier.listen(GameEventType.COLLECT_CONFIG_START, this.collectConfig, this);
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onLanLoaded, this);
  }

  collectConfig() {
    addRequiredTables(["RemainsUnlockData"]);
  }

  onLanLoaded(tables: LoadedTables) {
    this.RemainsUnlockData = new ConfigData(tables.RemainsUnlockData);
  }

  /** Whether the types of relics unlock one after another on this server. */
  isOpen() {
    const configured = Number.parseInt(
      ConfigLoad.GlobalConfigData.getString(LAST_SERVER_WITH_ALL_TYPES_ROW),
      10,
    );
    const lastServer = Number.isNaN(configured) ? DEFAULT_LAST_SERVER_WITH_ALL_TYPES : configured;
    return Number(SystemInfo.PersonalRemainsTime) !== 0 && Number(UserInfo.serverId) > lastServer;
  }

  /**
   * Returns the number of days from the server's opening until a type unlocks, by default the type of the
   * next relic to find.
   */
  getUnlockDay(type = 0) {
    if (type) return this.RemainsUnlockData.getField(type, "UnlockServerOpen") ?? 0;
    const ownedCount = GameDataPlayer.getGamePlayer().RemainsManager.Remains.size;
    const next = Object.values(this.RemainsUnlockData.getAll()).find(
      ({ ID }) => ID * RELICS_PER_TYPE > ownedCount,
    );
    return next?.UnlockServerOpen ?? 0;
  }

  getServerDayStartTime() {
    const opened = Math.floor(GameDataPlayer.getGamePlayer().UgcManager.serverOpenTime / 1000);
    return ServerTime.getOneDayStartTime(Timestamp.createWithS(opened)).sec;
  }

  getOpenTime(type = 0) {
    return this.getServerDayStartTime() + this.getUnlockDay(type) * TIME_ONE_DAY_SEC;
  }

  getLeftOpenTime(type = 0) {
    return Math.max(0, this.getOpenTime(type) - ServerTime.getServerTime());
  }

  isIdUnlock(type: number) {
    return !this.isOpen() || this.getLeftOpenTime(type) === 0;
  }

  getUnlockIds() {
    return RELIC_TYPES.filter((type) => this.isIdUnlock(type));
  }
}

export const PersonalRemains = PersonalRemainsModuleClass.initInstance(PersonalRemainsModuleClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    PersonalRemains: PersonalRemainsModuleClass;
  }
}
