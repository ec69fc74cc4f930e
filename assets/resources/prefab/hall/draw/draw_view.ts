import { bar } from "#kit/bars";
import { label, node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { card } from "#kit/panels";
import { table } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";
import { drawButtons, prizes } from "./parts";

const SIZE = { width: 720, height: 880 };
const CARD_SIZE = { width: 696, height: 300 };

const item = card("draw_item", { ...CARD_SIZE, components: [part("draw_item")] }, [
  prizes("altar", 130, { x: -262, y: 66 }),
  label("title:lab", "", "heading", { x: 40, y: 112, width: 420, height: 42 }),
  label("level:lab", "", "strong", { x: -100, y: 60, width: 120, height: 34 }),
  bar("exp", { x: 120, y: 60, width: 290, height: 38, color: "blue", text: "" }),
  roundButton("info", "info", { x: 306, y: 60, width: 46 }),
  ...drawButtons("draw_button", CARD_SIZE.width - 16).map((entry) => ({ ...entry, y: -74 })),
]);

export default () =>
  node("draw_view", SIZE, [table("list", item, SIZE), { ...recorder(), name: "record", x: -300, y: 380 }]);
