import { sprite } from "#kit/build";
import { itemCell } from "#kit/items";

export default () =>
  itemCell("wing_item", {}, [
    sprite("badge", "images/icon/wings", { x: -36, y: -34, width: 42, height: 42 }),
  ]);
