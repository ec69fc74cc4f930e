import { label, part } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card, row } from "#kit/panels";

const WIDTH = 220;

/** A menu with text buttons, for use in other prefabs. */
export default () =>
  card(
    "common_labBtn_container",
    {
      width: WIDTH,
      height: 76,
      components: [
        part("Layout", { type: "column", spacing: 6, padding: 12, fits: true }),
        part("common_labBtn_container"),
      ],
    },
    [
      row("item", { width: WIDTH - 24, height: 56, components: [pressable()] }, [
        label("label:lab", "", "strong", { width: WIDTH - 48 }),
      ]),
    ],
  );
