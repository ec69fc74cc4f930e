import { table } from "#kit/windows";
import { chapterTab, fundItem } from "./fund_cells";
import { helpButton, PAGE_SIZE, restOfPage, tallPage } from "./parts";

const TABS_OPTIONS = { left: 0, top: 0, width: PAGE_SIZE.width - 72, height: 74, horizontal: true };

export default () =>
  tallPage("fund_view", [
    table("tabs", chapterTab, { ...TABS_OPTIONS, values: { spacing: 4 } }),
    helpButton({ right: 0, top: 6 }),
    restOfPage(fundItem, 80),
  ]);
