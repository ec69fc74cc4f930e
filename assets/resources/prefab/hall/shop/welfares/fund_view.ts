import { node, part } from "#kit/build";
import { fill, table } from "#kit/windows";
import { chapterTab, fundItem } from "./fund_cells";
import { helpButton, PAGE } from "./parts";

const TABS = { left: 0, top: 0, width: PAGE.width - 72, height: 74, horizontal: true };

export default () =>
  node("fund_view", { ...PAGE, anchorY: 1, components: [part("fund_view"), fill()] }, [
    table("tabs", chapterTab, { ...TABS, values: { spacing: 4 } }),
    helpButton({ right: 0, top: 6 }),
    table("list", fundItem, {
      top: 80,
      width: PAGE.width,
      height: PAGE.height - 80,
      components: [part("Align", { top: 80, bottom: 0 })],
      values: { spacing: 8 },
    }),
  ]);
