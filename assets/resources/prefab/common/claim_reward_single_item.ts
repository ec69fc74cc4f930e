import { node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";

/** A reward with a button to claim it, for use in other prefabs. */
export default () =>
  node(
    "claim_reward_single_item",
    { width: 150, height: 200, components: [part("claim_reward_single_item")] },
    [
      node("reward", { top: 0, ...TILE_SIZE }),
      button("claim:but", "green", "i18n_201", { bottom: 0, width: 150, height: 72, size: 28 }),
    ],
  );
