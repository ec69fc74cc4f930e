import { label, part, sliced } from "#kit/build";
import { pressable } from "#kit/buttons";

const WIDTH = 220;

/** Screens put it into their own prefabs. */
export default () =>
  sliced(
    "common_labBtn_container",
    "images/kit/card",
    {
      width: WIDTH,
      height: 76,
      components: [
        part("Layout", { type: "column", spacing: 6, padding: 12, fits: true }),
        part("common_labBtn_container"),
      ],
    },
    [
      sliced("item", "images/kit/row", { width: WIDTH - 24, height: 56, components: [pressable()] }, [
        label("label:lab", "", "strong", { width: WIDTH - 48 }),
      ]),
    ],
  );
