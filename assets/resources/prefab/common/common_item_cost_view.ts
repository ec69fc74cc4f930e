import { pill } from "#kit/bars";
import { part } from "#kit/build";

/** Used within the prefabs of other screens. */
export default () =>
  pill("common_item_cost_view", "", "0/1", { width: 190, components: [part("common_item_cost_view")] });
