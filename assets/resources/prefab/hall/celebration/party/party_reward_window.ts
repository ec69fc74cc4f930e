import { label, node, part, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { rowBackgrounds } from "#kit/rows";
import { textStyles } from "#kit/text";
import { popUp, scrollArea, table } from "#kit/windows";

const RANK_ICON_PREFIX = "images/icon/rank_";
const ROW_SIZE = { width: 600, height: 108 };
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: 760 };
const ITEMS_SIZE = { width: 400, height: 96 };

const medals = part("party_reward_item", {
  spfRank: ["images/icon/medal", `${RANK_ICON_PREFIX}1`, `${RANK_ICON_PREFIX}2`, `${RANK_ICON_PREFIX}3`],
});

const row = () =>
  node("party_reward_item", { ...ROW_SIZE, components: [medals] }, [
    ...rowBackgrounds(ROW_SIZE),
    sprite("rank", "", { x: -236, width: 70, height: 70 }),
    label("rank:lab", "", textStyles.strong, { x: -232, width: 120, height: 40 }),
    scrollArea("scroll", {
      x: 86,
      ...ITEMS_SIZE,
      horizontal: true,
      layout: part("Layout", { type: "row", spacing: 10, fits: true, countsScale: true, alignX: "left" }),
    }),
  ]);

export default () =>
  popUp("party_reward_window", "i18n_12504", { width: 664, height: 900, ribbon: "purple" }, [
    inner("board", { top: 68, ...LIST_SIZE }),
    table("list", row, { top: 74, ...LIST_SIZE, height: LIST_SIZE.height - 12, values: { spacing: 8 } }),
  ]);
