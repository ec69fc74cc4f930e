import type { ComponentName } from "#engine/component";
import { type NodeData, ref } from "#engine/prefab";
import { DESIGN_SIZE, KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { badge } from "#kit/panels";
import { textStyles } from "#kit/text";
import { fillScreen, wallpaper } from "#kit/windows";

const TAB_SIZE = { width: 146, height: 78 };
/** Padding of a tab's text. A little less than for other tabs, so that the longest word stays readable. */
const TAB_PADDING = 34;
/** Upper edge of the pages, below the counters, the tabs and their rail. */
const PAGE_TOP = 224;
/** Height of the hall's tab bar, which is below this page. */
const TAB_BAR_HEIGHT = 120;

const pages: [toggle: string, title: string, page: ComponentName][] = [
  ["toggle_role", "i18n_28", "personal_role_view"],
  ["toggle_skill", "i18n_29", "personal_skill_view"],
  ["toggle_capacity", "i18n_351", "partner_view"],
  ["toggle_relic", "i18n_31", "personal_remains_view"],
  ["toggle_contract", "i18n_32", "personal_contract_view"],
];

const tab = (name: string, title: string): NodeData =>
  nineSlice(
    name,
    `${KIT_FOLDER}tab_off`,
    { ...TAB_SIZE, components: [part("Toggle", { mark: ref("checked") })] },
    [
      nineSlice("checked", `${KIT_FOLDER}tab_on`, TAB_SIZE),
      label("lbl_title", title, textStyles.smallButton, {
        y: -8,
        width: TAB_SIZE.width - TAB_PADDING,
        height: 38,
      }),
      sprite("lock", "images/icon/lock", { x: 48, y: 16, width: 40, height: 40, active: false }),
      badge("redpoint", { x: 52, y: 24, width: 34, height: 34, active: false }),
    ],
  );

/** The personal screen, a page of the hall. Its own pages are below a rail with their tabs. */
export default () =>
  node("personal_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    wallpaper("background:spr", "images/background/hall", { components: [part("InputBlocker")] }),
    node("pages", { top: PAGE_TOP, bottom: TAB_BAR_HEIGHT, pinned: true, width: DESIGN_SIZE.width }),
    nineSlice("rail", `${KIT_FOLDER}shelf`, { top: 172, pinned: true, width: 720, height: 50 }),
    node(
      "tabs",
      {
        top: 98,
        pinned: true,
        width: 720,
        height: TAB_SIZE.height,
        components: [
          part("Layout", { type: "row", spacing: -4 }),
          part("tab_container", {
            node_content: ref("^pages"),
            names_page_script: pages.map(([, , page]) => page),
          }),
        ],
      },
      pages.map(([name, title]) => tab(name, title)),
    ),
  ]);
