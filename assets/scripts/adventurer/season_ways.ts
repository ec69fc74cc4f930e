import { openWindow } from "#scripts/global/windows/open_window";

const SHOP = "guild_shop_window";

/** The shop of the season's own currency, and the help. */
export const openExchangeShop = () => openWindow(SHOP, { shopId: 102, costId: 11190111 });
export const openHelp = () =>
  openWindow("welfares_help_window", { title: "i18n_281", name: "UltimateAdventurer" });
