import { DESIGN_SIZE, node, part } from "#kit/build";
import { badge } from "#kit/panels";
import { fillScreen, pageTabs, wallpaper } from "#kit/windows";

const TITLES = ["i18n_272", "i18n_9000197", "i18n_273", "i18n_274", "i18n_275"];
const PAGES = [
  "zhtw_draw_view",
  "shop_token_coin_view",
  "shop_gift_view",
  "shop_day_view",
  "shop_special_view",
] as const;

/** The shop, a page of the hall between the counters above and the tab bar below. */
export default () =>
  node("shop_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    wallpaper("background:spr", "images/background/shop", { components: [part("InputBlocker")] }),
    node("pages", { top: 220, bottom: 180, pinned: true, width: 720, height: 880 }),
    pageTabs(TITLES, PAGES, {
      top: 103,
      pinned: true,
      width: 720,
      tabWidth: 146,
      spacing: -4,
      tabExtras: () => [badge("redpoint", { x: 56, y: 30, width: 32, height: 32, active: false })],
    }),
  ]);
