import { sprite } from "#kit/build";
import { itemCell } from "#kit/items";

export default () =>
  itemCell("goods_item", {}, [
    sprite("item_type", "", { x: -36, y: -34, width: 42, height: 42, active: false }),
  ]);
