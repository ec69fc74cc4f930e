import { ref } from "#engine/prefab";
import { DESIGN_SIZE, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { badge, panel } from "#kit/panels";
import { tabs } from "#kit/windows";

const WIDTH = 692;
const HEIGHT = 980;
const TAB_WIDTH = 194;
const MARK_OPTIONS = { x: TAB_WIDTH / 2 - 18, y: 28, width: 36, height: 36 };

const pages = [
  { node: "toggle_daily", title: "i18n_189", page: "daily_task_view" },
  { node: "toggle_week_battle_pass", title: "i18n_9000236", page: "week_battle_pass_view" },
  { node: "toggle_handbook", title: "i18n_118", page: "hall_handbook_view" },
] as const;

const dailyTabMarks = [
  badge("redpoint", { ...MARK_OPTIONS, active: false }),
  sprite("adpoint", "images/kit/badge_video", { ...MARK_OPTIONS, active: false }),
];

const otherTabMarks = [
  node("open", {}, [badge("redpoint", { ...MARK_OPTIONS, active: false })]),
  sprite("lock", "images/icon/lock", { x: TAB_WIDTH / 2 - 8, y: 34, width: 40, height: 40, active: false }),
];

const tabRow = tabs(
  "toggleContainer",
  pages.map(({ title }) => title),
  {
    x: -26,
    y: HEIGHT / 2 + 25,
    tabWidth: TAB_WIDTH,
    titleHeight: 58,
    names: pages.map(({ node }) => node),
    tabExtras: (tab) => (tab === 0 ? dailyTabMarks : otherTabMarks),
    components: [
      part("Layout", { type: "row", alignX: "left" }),
      part("tab_container", {
        names_page_script: pages.map(({ page }) => page),
        node_content: ref("^window.content"),
      }),
    ],
  },
);

/** A window with three tabs. The page of the selected tab fills "content". */
export default () =>
  node("daily_handbook_window", DESIGN_SIZE, [
    panel("window", { width: WIDTH, height: HEIGHT, y: -10 }, [
      node("content", { bottom: 40, width: 640, height: 890 }),
      tabRow,
      roundButton("close", "close", { x: WIDTH / 2 - 26, y: HEIGHT / 2 + 12 }),
    ]),
  ]);
