import { part, richText } from "#kit/build";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";

const SIZE = { width: 592, height: 118 };

/** A layer of the dig, with the contents of its chest. */
export default () =>
  row("dig_treasure_level_reward_cell", SIZE, [
    richText("title", outlined(26), { left: 20 }),
    scrollArea("scroll_view", {
      x: 72,
      width: 424,
      height: 108,
      horizontal: true,
      layout: part("Layout", { type: "row", spacing: 8, alignX: "left", fits: true, countsScale: true }),
    }),
  ]);
