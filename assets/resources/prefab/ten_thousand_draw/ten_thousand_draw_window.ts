import { ref } from "#engine/prefab";
import { DESIGN_SIZE, node, part, skeleton } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { badge, panel } from "#kit/panels";
import { tabs } from "#kit/windows";
import { PAGE_SIZE } from "./parts";

const WIDTH = 704;
const HEIGHT = 830;
const TAB_WIDTH = 230;

const pages = [
  { name: "toggle_task", title: "i18n_8000408", page: "ten_thousand_draw_task_view" },
  { name: "toggle_shop", title: "i18n_8000409", page: "ten_thousand_draw_shop_view" },
] as const;

const tabBar = tabs(
  "toggleContainer",
  pages.map(({ title }) => title),
  {
    y: HEIGHT / 2 + 26,
    tabWidth: TAB_WIDTH,
    names: pages.map(({ name }) => name),
    tabExtras: () => [
      badge("redpoint", { x: TAB_WIDTH / 2 - 20, y: 26, width: 36, height: 36, active: false }),
    ],
    components: [
      part("Layout", { type: "row", alignX: "center" }),
      part("tab_container", {
        names_page_script: pages.map(({ page }) => page),
        node_content: ref("^window.content"),
      }),
    ],
  },
);

/** The event's pages under their tabs, and above them the machine that dispenses the prizes. */
export default () =>
  node("ten_thousand_draw_window", DESIGN_SIZE, [
    panel("window", { width: WIDTH, height: HEIGHT, y: -130 }, [
      skeleton("banner", "animation/ten_thousand_draw/banner", { y: HEIGHT / 2 + 84, animation: "UI_fx1" }),
      node("content", { bottom: 34, ...PAGE_SIZE }),
      tabBar,
      roundButton("close:but", "close", { x: WIDTH / 2 - 30, y: HEIGHT / 2 + 14 }),
    ]),
  ]);
