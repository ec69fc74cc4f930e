import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GameDataGuild")
class GuildSwitches {
  showGuildShop = 1;
  /** 0: the card of what is still to come says so. */
  showUndone = 0;
  isGuildBgSkeOpen = 1;
  /** Offers to remind the player of the guild war. */
  showGVGSubscribe = 1;
}

@regEvent("GuildEvent")
class GuildEvents {
  /** The player is in another guild, or in none. */
  GUILD_ID_UPDATE: EventName;
  /** The badge of the guild war has been looked at. */
  GUILD_GVG_REDPOINT: EventName;
  /** With the shop's id: its shelves have been looked at, or something was bought. */
  EXCHANGE_SHOP_STOCK: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends GuildSwitches {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends GuildEvents {}
}
