import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import type { Member } from "./territory_lands";

@regSysConfig("GameDataTerritory")
class TerritorySettings {
  /** Help tells of the new barbecues. */
  territoryHelp = 1;
  isTerritoryBgSkeOpen = 1;
  /** A size of barbecue that the player does not hold has its place on the screen, too. */
  territoryBBQCell = 1;
  territoryRefreshInterval = 3000;
  territoryInitFix = 1;
  territoryRedFix = 1;
  /** Milliseconds before the server is asked for news. */
  territoryServerRedInterval = 1000;
  territoryCheckClose = true;
  /** Whether a part of somebody's land counts as open of which nothing is known. */
  territoryOtherOpenState = false;
}

@regEvent("GameDataTerritory")
class TerritoryEvents {
  TERRITORY_SERVER_RED_UPDATE: EventName<[]>;
  TERRITORY_REPORT_RED_UPDATE: EventName<[]>;
  TERRITORY_TRIBUTE_RED_UPDATE: EventName<[]>;
  TERRITORY_BBQ_RED_UPDATE: EventName<[]>;
  /** How the grill of the land stands that the player sees. */
  TERRITORY_BBQ_SHOWN: EventName<[owner: Member]>;
  /** A crop was taken. */
  TERRITORY_FARM_RED_UPDATE: EventName<[]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TerritorySettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TerritoryEvents {}
}
