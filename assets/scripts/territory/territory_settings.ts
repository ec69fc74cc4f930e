import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import type { Member } from "./territory_lands";

@regSysConfig("GameDataTerritory")
class TerritorySettings {
  /** Whether the help describes the new barbecues. */
  territoryHelp = 1;
  isTerritoryBgSkeOpen = 1;
  /** Whether barbecue sizes that the player doesn't have are shown, too. */
  territoryBBQCell = 1;
  territoryRefreshInterval = 3000;
  territoryInitFix = 1;
  territoryRedFix = 1;
  /** Milliseconds between a change and the request for the state of the badges. */
  territoryServerRedInterval = 1000;
  territoryCheckClose = true;
  /** Whether a part of another player's camp counts as unlocked if its state is unknown. */
  territoryOtherOpenState = false;
}

@regEvent("GameDataTerritory")
class TerritoryEvents {
  TERRITORY_SERVER_RED_UPDATE: EventName;
  TERRITORY_REPORT_RED_UPDATE: EventName;
  TERRITORY_TRIBUTE_RED_UPDATE: EventName;
  TERRITORY_BBQ_RED_UPDATE: EventName;
  /** The barbecue of the shown camp was updated. */
  TERRITORY_SHOWN_BBQ_UPDATE: EventName<[owner: Member]>;
  /** A crop was taken, or one of the player's tasks on a farm has ended. */
  TERRITORY_FARM_RED_UPDATE: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TerritorySettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TerritoryEvents {}
}
