import { label, node } from "#kit/build";
import { badgedButton, button, roundButton } from "#kit/buttons";
import { inner } from "#kit/panels";
import { PAGE_SIZE } from "../mount/stages";
import { wingList } from "./lists";

const HEADER_HEIGHT = 96;
const LIST_SIZE = { width: PAGE_SIZE.width - 12, height: PAGE_SIZE.height - HEADER_HEIGHT - 160 };
const BUTTON_OPTIONS = { bottom: 24, width: 304, height: 100, size: 32 };

/** All wings, their bonuses, and the actions for the selected one. */
export const wingBoard = () =>
  node("board", PAGE_SIZE, [
    inner("sums", { top: 2, width: PAGE_SIZE.width, height: HEADER_HEIGHT - 8, tone: "leaf" }, [
      label("caption1", "i18n_10418", "text", { left: 22, top: 10, width: 220 }),
      label("count:lab", "", "strong", { left: 250, top: 10, width: 120 }),
      label("caption2", "i18n_50", "text", { left: 22, top: 46, width: 220 }),
      label("bonus:lab", "", "gain", { left: 250, top: 48, width: 310 }),
    ]),
    roundButton("btn_help", "info", { right: 12, top: 16, width: 60 }),
    inner("shelf", { top: HEADER_HEIGHT, width: PAGE_SIZE.width, height: LIST_SIZE.height + 12 }),
    wingList("list", { top: HEADER_HEIGHT + 6, ...LIST_SIZE }),
    badgedButton("btn_detail", "blue", "i18n_10417", { ...BUTTON_OPTIONS, x: -162 }),
    button("btn_equip", "green", "i18n_63", { ...BUTTON_OPTIONS, x: 162 }),
  ]);
