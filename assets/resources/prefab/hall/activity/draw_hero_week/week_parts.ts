import type { ComponentName } from "#engine/component";
import { type NodeData, ref } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { label, node, part, sliced, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { badge, inner } from "#kit/panels";
import { outlined, texts } from "#kit/text";
import { page, table } from "#kit/windows";
import { milestoneCell } from "#prefab/hall/task/milestone_cell";
import { dayCard } from "../../shop/day/day_card";

const PAGE = { width: 692, height: 1000 };
const TAB = { width: 330, height: 82 };
const HEAD = 270;
const FOOT = 104;
const BOARD = { width: PAGE.width, height: PAGE.height - HEAD - FOOT };

/** What a week looks like in the list of events, and what it wants of the player. */
export interface Week {
  banner: string;
  invitation: string;
}

/** The event's picture, whose left half is free for words, with what belongs to the whole page. */
const head = ({ banner, invitation }: Week): NodeData[] => [
  sprite("banner", `images/hall/activity/bannerlist/${banner}`, {
    top: 0,
    width: PAGE.width,
    height: HEAD - 14,
  }),
  countdown("time", "", { left: 14, top: 14, width: 210, height: 46 }),
  label("invitation:lab", invitation, outlined(24), { left: 22, top: 70, width: 332, height: 108 }),
];

export const taskView = (name: string, cell: string, week: Week) =>
  node(name, PAGE, [
    ...head(week),
    sliced("round", "images/kit/dark", { left: 14, top: 190, width: 250, height: 50, active: false }, [
      label("text", "i18n_214", "brightSmall", { left: 12, width: 160, height: 36 }),
      label("count:lab", "", "bright", { right: 12, width: 66, height: 36 }),
    ]),
    roundButton("help:but", "info", { right: 14, top: 12, width: 58 }),
    inner("board", { bottom: FOOT, ...BOARD }),
    table("list", milestoneCell(cell, BOARD.width - 16), {
      bottom: FOOT + 4,
      width: BOARD.width - 16,
      height: BOARD.height - 8,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
    button("go:but", "green", "i18n_215", { bottom: 0, width: 320, height: 90 }),
    button("test:but", "grey", "+1", { right: 20, bottom: 8, width: 120, height: 70, active: false }),
  ]);

export const storeView = (name: string, cell: string, week: Week) =>
  node(name, PAGE, [
    ...head(week),
    table("list", dayCard(cell, false), {
      bottom: 0,
      width: PAGE.width,
      height: PAGE.height - HEAD,
      values: { spacing: 34, PaddingUp: 38, PaddingDown: 10 },
    }),
  ]);

export const heroWeek: Week = { banner: "DrawHeroWeek", invitation: "i18n_26000043" };
export const summonWeek: Week = { banner: "DiamondDrawWeek", invitation: "i18n_26000045" };

/** Both pages under their tabs. */
export function weekWindow(name: string, title: string, tabs: [string, string], pages: ComponentName[]) {
  const tab = (text: string, index: number): NodeData =>
    node(`tab${index + 1}`, { ...TAB, components: [part("Button")] }, [
      sliced("spr_tab", "images/kit/tab_off", TAB),
      label("lbl_title", text, texts.smallButton, { y: -4, width: TAB.width - 60, height: 44 }),
      badge("redpoint", { x: TAB.width / 2 - 20, y: 28, width: 36, height: 36, active: false }),
    ]);
  const components = [
    part("Layout", { type: "row", spacing: 4 }),
    part("tab_container", {
      spf_normal: "images/kit/tab_off",
      spf_selected: "images/kit/tab_on",
      node_content: ref("^pages"),
      names_page_script: pages,
    }),
  ];
  return page(name, title, { background: "images/background/shop", ribbon: "purple" }, [
    node("pages", { bottom: 44, ...PAGE }),
    node("tabs", { top: 122, stays: true, width: 692, height: TAB.height, components }, tabs.map(tab)),
  ]);
}
