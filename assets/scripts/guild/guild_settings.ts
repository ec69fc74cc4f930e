import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GameDataGuild")
class GuildSwitches {
  showGuildShop = 1;
  /** 0: the placeholder card announces new content. */
  showUndone = 0;
  isGuildBgSkeOpen = 1;
  /** Whether to offer a reminder of the guild war. */
  showGVGSubscribe = 1;
}

@regEvent("GuildEvent")
class GuildEvents {
  /** The player has joined or left a guild. */
  GUILD_ID_UPDATE: EventName;
  /** The guild war's badge may have changed. */
  GUILD_GVG_REDPOINT: EventName;
  /** With the shop's ID: its stock was loaded, or something was bought. */
  EXCHANGE_SHOP_STOCK: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends GuildSwitches {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends GuildEvents {}
}
