import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { label, nineSlice, node, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { badge, inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { page, pageTabs, table } from "#kit/windows";
import { milestoneCell } from "#prefab/hall/task/milestone_cell";
import { dayCard } from "../../shop/day/day_card";

const PAGE_SIZE = { width: 692, height: 1000 };
const HEADER_HEIGHT = 270;
const FOOTER_HEIGHT = 104;
const BOARD_SIZE = { width: PAGE_SIZE.width, height: PAGE_SIZE.height - HEADER_HEIGHT - FOOTER_HEIGHT };

/** An event's image in the list of events, and the text that invites the player. */
export interface WeekEvent {
  banner: string;
  invitation: string;
}

/**
 * The upper part of a page: the event's image, whose left half is free for the remaining time and the
 * invitation.
 */
const header = ({ banner, invitation }: WeekEvent): NodeData[] => [
  sprite("banner", `images/hall/activity/bannerlist/${banner}`, {
    top: 0,
    width: PAGE_SIZE.width,
    height: HEADER_HEIGHT - 14,
  }),
  countdown("time", "", { left: 14, top: 14, width: 210, height: 46 }),
  label("invitation:lab", invitation, outlined(24), { left: 22, top: 70, width: 332, height: 108 }),
];

export const taskView = (name: string, cell: string, week: WeekEvent) =>
  node(name, PAGE_SIZE, [
    ...header(week),
    nineSlice("round", "images/kit/dark", { left: 14, top: 190, width: 250, height: 50, active: false }, [
      label("text", "i18n_214", "brightSmall", { left: 12, width: 160, height: 36 }),
      label("count:lab", "", "bright", { right: 12, width: 66, height: 36 }),
    ]),
    roundButton("help:but", "info", { right: 14, top: 12, width: 58 }),
    inner("board", { bottom: FOOTER_HEIGHT, ...BOARD_SIZE }),
    table("list", milestoneCell(cell, BOARD_SIZE.width - 16), {
      bottom: FOOTER_HEIGHT + 4,
      width: BOARD_SIZE.width - 16,
      height: BOARD_SIZE.height - 8,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
    button("go:but", "green", "i18n_215", { bottom: 0, width: 320, height: 90 }),
    button("test:but", "grey", "+1", { right: 20, bottom: 8, width: 120, height: 70, active: false }),
  ]);

export const storeView = (name: string, cell: string, week: WeekEvent) =>
  node(name, PAGE_SIZE, [
    ...header(week),
    table("list", dayCard(cell, false), {
      bottom: 0,
      width: PAGE_SIZE.width,
      height: PAGE_SIZE.height - HEADER_HEIGHT,
      values: { spacing: 34, PaddingUp: 38, PaddingDown: 10 },
    }),
  ]);

export const heroWeek: WeekEvent = { banner: "DrawHeroWeek", invitation: "i18n_26000043" };
export const summonWeek: WeekEvent = { banner: "DiamondDrawWeek", invitation: "i18n_26000045" };

/** The event's window: two tabs, and the page of the selected one. */
export function weekWindow(name: string, title: string, tabs: [string, string], pages: ComponentName[]) {
  return page(name, title, { background: "images/background/shop", ribbon: "purple" }, [
    node("pages", { bottom: 44, ...PAGE_SIZE }),
    pageTabs(tabs, pages, {
      top: 122,
      pinned: true,
      tabWidth: 330,
      spacing: 4,
      tabExtras: () => [badge("redpoint", { x: 145, y: 28, width: 36, height: 36, active: false })],
    }),
  ]);
}
