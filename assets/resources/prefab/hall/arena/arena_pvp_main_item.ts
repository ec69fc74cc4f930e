/*
 * Builds a ranking row whose width the caller may choose, so that the main window and the narrower
 * kings window can share it. The rank label and the medals are centered on the same point, as
 * alternatives.
 */
import { label, node } from "#kit/build";
import { iconWithNumber, medals, rowBackgrounds } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";

export const ROW_SIZE = { width: 688, height: 98 };

/** A player in the league's ranking. */
export default (width = ROW_SIZE.width) => {
  // The x origin is the row's center, so this is its left edge: -344 for the default 688, and -315
  // for 630. Its negation is the right edge, from which the score is placed.
  const left = -width / 2;
  return node("arena_pvp_main_item", { width, height: ROW_SIZE.height }, [
    ...rowBackgrounds({ width, height: ROW_SIZE.height }),
    label("number:lab", "", textStyles.heading, { x: left + 50, width: 72, height: 40 }),
    ...medals({ x: left + 50 }),
    node("head", { x: left + 132, width: 80, height: 80 }),
    label("name:lab", "", "strong", { left: 184, y: 18, width: width - 360, height: 34 }),
    ...iconWithNumber("fp:lab", "weapon", "quiet", { x: left + 184, y: -20, width: 200 }),
    ...iconWithNumber("score:lab", "arena", outlined(28), { x: -left - 152, width: 140, size: 42 }),
  ]);
};
