import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GameDataGuild")
class GuildSwitches {
  showGuildShop = 1;
  /** If 0, the placeholder card says "Discovering new paths…" instead of "Coming Soon". */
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
  /** A shop's stock was loaded, or an item was bought. */
  EXCHANGE_SHOP_STOCK: EventName<[shopId: number]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends GuildSwitches {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends GuildEvents {}
}
