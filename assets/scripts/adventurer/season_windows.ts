import { openWindow } from "#scripts/global/windows/open_window";

const SHOP_WINDOW = "guild_shop_window";

/** Opens the shop where players pay with adventurer medals, the season's own currency. */
export const openExchangeShop = () => openWindow(SHOP_WINDOW, { shopId: 102, costId: 11190111 });
export const openHelp = () =>
  openWindow("welfares_help_window", { title: "i18n_281", name: "UltimateAdventurer" });
