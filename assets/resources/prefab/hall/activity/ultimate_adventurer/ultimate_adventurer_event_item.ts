import { label, node, sprite } from "#kit/build";
import { goButton, pressable } from "#kit/buttons";
import { inner } from "#kit/panels";
import { LIST_WIDTH } from "./rows";

const HEIGHT = 96;

export default () =>
  node("ultimate_adventurer_event_item", { width: LIST_WIDTH, height: HEIGHT }, [
    inner("plate", { width: LIST_WIDTH, height: HEIGHT }),
    sprite("icon:but", "images/item/item_11190112", {
      left: 16,
      width: 66,
      height: 66,
      components: [pressable()],
    }),
    label("desc:lab", "", "strong", { left: 100, width: 350, height: 64 }),
    goButton("goto:but", { right: 14, width: 152, height: 70 }),
  ]);
