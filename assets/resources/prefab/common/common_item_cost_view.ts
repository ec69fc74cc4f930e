import { pill } from "#kit/bars";
import { part } from "#kit/build";

/** The player's amount of an item and the required amount, for use in other prefabs. */
export default () =>
  pill("common_item_cost_view", "", "0/1", { width: 190, components: [part("common_item_cost_view")] });
