import { label, node, part, sprite } from "#kit/build";
import { row } from "#kit/panels";

const WIDTH = 592;

/** A rule, as high as its text. */
export default () =>
  node(
    "dig_treasure_help_cell",
    { width: WIDTH, height: 120, components: [part("Layout", { type: "column", fits: true })] },
    [
      row(
        "item",
        {
          width: WIDTH,
          height: 120,
          components: [
            part("Layout", {
              type: "row",
              spacing: 18,
              padding: [20, 18, 16, 20],
              alignX: "left",
              fits: false,
            }),
          ],
        },
        [
          sprite("mark", "images/item/item_11021028", { width: 66, height: 66 }),
          label("des:lab", "", "text", { width: 470, height: 84, align: "left" }),
        ],
      ),
    ],
  );
