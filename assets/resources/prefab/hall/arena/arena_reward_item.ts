/*
 * Builds a reward row in which the rank label and the medals share one place, and an empty "items"
 * node with a row layout is left for the rewards.
 */
import { label, node } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { medals, rowBackgrounds } from "#kit/rows";
import { textStyles } from "#kit/text";

export const ROW_SIZE = { width: 612, height: 108 };

/** A range of ranks in a league, and its rewards. */
export default () =>
  node("arena_reward_item", ROW_SIZE, [
    ...rowBackgrounds(ROW_SIZE),
    label("number:lab", "", textStyles.heading, { x: -230, width: 130, height: 44 }),
    ...medals({ x: -230 }),
    node("items", { x: 74, width: 440, height: 90, components: [rowLayout(10)] }),
  ]);
