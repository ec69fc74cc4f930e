import { ref } from "#engine/prefab";
import { node, part, sprite } from "#kit/build";
import { badge } from "#kit/panels";
import { tabs } from "#kit/windows";

const WIDTH = 640;
const HEIGHT = 860;
const TAB_WIDTH = 127;

const pages = [
  "handbook_equip",
  "handbook_skill",
  "handbook_partner",
  "handbook_wing",
  "handbook_guard",
] as const;

/** Icons on a tab, which show that its page has something new or is locked. */
const tabMarks = () => [
  badge("redpoint", { x: TAB_WIDTH / 2 - 16, y: 26, width: 34, height: 34, active: false }),
  sprite("lock", "images/icon/lock", { x: TAB_WIDTH / 2 - 18, y: 20, width: 40, height: 40, active: false }),
];

const row = tabs("tabs", ["i18n_63", "i18n_29", "i18n_351", "i18n_10214", "i18n_31110004"], {
  top: 0,
  tabWidth: TAB_WIDTH,
  tabExtras: tabMarks,
  components: [part("tab_container", { names_page_script: pages, node_content: ref("^content") })],
});

/** The pages of the collection book. Each fills "content". */
export default () =>
  node("hall_handbook_view", { width: WIDTH, height: HEIGHT }, [
    node("content", { bottom: 0, width: WIDTH, height: HEIGHT - 84 }),
    row,
  ]);
