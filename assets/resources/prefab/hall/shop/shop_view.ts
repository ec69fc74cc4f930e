import { type NodeData, ref } from "#engine/prefab";
import { label, node, part, SCREEN, sliced } from "#kit/build";
import { badge } from "#kit/panels";
import { texts } from "#kit/text";
import { fillScreen, TAB_RIM, wallpaper } from "#kit/windows";

const TAB = { width: 146, height: 82 };
const TITLES = ["i18n_272", "i18n_9000197", "i18n_273", "i18n_274", "i18n_275"];
const PAGES = [
  "zhtw_draw_view",
  "shop_token_coin_view",
  "shop_gift_view",
  "shop_day_view",
  "shop_special_view",
] as const;

const tab = (title: string, index: number): NodeData =>
  node(`tab${index + 1}`, { ...TAB, components: [part("Button")] }, [
    sliced("spr_tab", "images/kit/tab_off", TAB),
    label("lbl_title", title, texts.smallButton, { y: -4, width: TAB.width - TAB_RIM, height: 56 }),
    badge("redpoint", { x: 56, y: 30, width: 32, height: 32, active: false }),
  ]);

/** A page of the hall: it leaves the bar below and the counters above free. */
export default () =>
  node("shop_view", { ...SCREEN, components: [fillScreen()] }, [
    wallpaper("background:spr", "images/background/shop", { components: [part("InputBlocker")] }),
    node("pages", { top: 220, bottom: 180, stays: true, width: 720, height: 880 }),
    node(
      "tabs",
      {
        top: 103,
        stays: true,
        width: 720,
        height: TAB.height,
        components: [
          part("Layout", { type: "row", spacing: -4 }),
          part("tab_container", {
            spf_normal: "images/kit/tab_off",
            spf_selected: "images/kit/tab_on",
            node_content: ref("^pages"),
            names_page_script: PAGES,
          }),
        ],
      },
      TITLES.map(tab),
    ),
  ]);
