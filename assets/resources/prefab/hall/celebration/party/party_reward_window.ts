import { label, node, part, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, scrollArea, table } from "#kit/windows";
import { rowBackgrounds } from "#prefab/hall/arena/arena_parts";

const ICON = "images/icon/rank_";
const ROW = { width: 600, height: 108 };
const LIST = { width: ROW.width + 12, height: 760 };
const ITEMS = { width: 400, height: 96 };

const medals = part("party_reward_item", {
  spfRank: ["images/icon/medal", `${ICON}1`, `${ICON}2`, `${ICON}3`],
});

const row = () =>
  node("party_reward_item", { ...ROW, components: [medals] }, [
    ...rowBackgrounds(ROW),
    sprite("rank", "", { x: -236, width: 70, height: 70 }),
    label("rank:lab", "", textStyles.strong, { x: -232, width: 120, height: 40 }),
    scrollArea("scroll", {
      x: 86,
      ...ITEMS,
      horizontal: true,
      layout: part("Layout", { type: "row", spacing: 10, fits: true, countsScale: true, alignX: "left" }),
    }),
  ]);

export default () =>
  popUp("party_reward_window", "i18n_12504", { width: 664, height: 900, ribbon: "purple" }, [
    inner("board", { top: 68, ...LIST }),
    table("list", row, { top: 74, ...LIST, height: LIST.height - 12, values: { spacing: 8 } }),
  ]);
