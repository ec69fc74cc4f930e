import type { ComponentName } from "#engine/component";
import { ref } from "#engine/prefab";
import { field } from "#kit/bars";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { badge, inner, panel, ribbon } from "#kit/panels";
import { fillScreen, TAB_PADDING } from "#kit/windows";

const PANEL_SIZE = { width: 708, height: 1208 };
const TABS_SIZE = { width: 676, height: 78 };
const INPUT_SIZE = { width: 660, height: 78 };
const BOARD_SIZE = { width: 676, height: 968 };

export interface ChatTab {
  name: string;
  title: string;
  page: ComponentName;
}

const tab = ({ name, title }: ChatTab, width: number) =>
  node(name, { width, height: TABS_SIZE.height, components: [part("Button")] }, [
    nineSlice("spr_tab", "images/kit/tab_off", { width, height: TABS_SIZE.height }),
    label("lbl_title", title, "smallButton", { y: -5, width: width - TAB_PADDING, height: 50 }),
    sprite("lock", "images/icon/lock", {
      right: 4,
      top: 2,
      width: 42,
      height: 42,
      active: false,
      components: [pressable()],
    }),
    badge("redpoint", { right: 0, top: -6, width: 36, height: 36, active: false }),
  ]);

/**
 * The chat, as high as the screen: tabs on top, their pages below, and the input field at the bottom. `top`
 * is the distance between the panel's upper edge and the pages.
 */
export function chatWindow(name: string, title: string, tabs: readonly ChatTab[], top = 132) {
  const width = TABS_SIZE.width / tabs.length - 2;
  return node(name, { ...DESIGN_SIZE, components: [fillScreen()] }, [
    panel("window", { ...PANEL_SIZE, top: 64, bottom: 8, pinned: true }, [
      inner("bg", { ...BOARD_SIZE, top, bottom: 108, pinned: true }),
      node("content", {
        top: top + 10,
        bottom: 136,
        pinned: true,
        width: BOARD_SIZE.width - 24,
        height: BOARD_SIZE.height - 38,
      }),
      node(
        "tabs",
        {
          ...TABS_SIZE,
          top: 56,
          pinned: true,
          components: [
            part("Layout", { type: "row", spacing: 2 }),
            part("tab_container", {
              spf_normal: "images/kit/tab_off",
              spf_selected: "images/kit/tab_on",
              node_content: ref("^window.content"),
              names_page_script: tabs.map(({ page }) => page),
            }),
          ],
        },
        tabs.map((chatTab) => tab(chatTab, width)),
      ),
      node("input", { ...INPUT_SIZE, bottom: 24, pinned: true }, [
        field("edit", "i18n_139", { left: 0, width: 480, height: 72, maxLength: 80 }),
        button("send", "green", "i18n_138", { right: 0, width: 168, height: INPUT_SIZE.height, size: 30 }),
      ]),
      node("top", { top: -38, pinned: true, width: PANEL_SIZE.width, height: 80 }, [
        ribbon("ribbon", title, { width: 420, color: "blue" }),
        roundButton("friends", "blue", { left: 4, icon: "images/icon/friends", iconSize: 50 }),
        roundButton("back", "back", { left: 4, active: false }),
        roundButton("close", "close", { right: -4 }),
      ]),
    ]),
  ]);
}
