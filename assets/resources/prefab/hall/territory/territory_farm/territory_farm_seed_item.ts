import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { row } from "#kit/panels";

export const SEED_SIZE = { width: 184, height: 224 };

/** A seed in the bag: its crop, the time that it needs, and whether the farm is ready for it. */
export default () =>
  row("territory_farm_seed_item", { ...SEED_SIZE, components: [pressable(0.96)] }, [
    nineSlice("chosen", "images/kit/chosen", {
      width: SEED_SIZE.width + 8,
      height: SEED_SIZE.height + 8,
      active: false,
    }),
    sprite("quality", "images/item/quality_1", { top: 14, width: 100, height: 100 }),
    sprite("icon", "", { top: 22, width: 82, height: 82 }),
    label("count", "", "bright", { x: 24, top: 84, width: 60, height: 32, align: "right" }),
    label("name", "", "label", { bottom: 58, width: SEED_SIZE.width - 20, height: 44, lineHeight: 22 }),
    node("time", { bottom: 20, width: 150, height: 34 }, [
      sprite("clock", "images/icon/clock", { left: 4, width: 34, height: 34 }),
      label("text", "", "strong", { right: 0, width: 112, height: 30 }),
    ]),
    nineSlice(
      "level",
      "images/kit/dark",
      { bottom: 14, width: SEED_SIZE.width - 16, height: 44, active: false },
      [
        sprite("lock", "images/icon/lock", { left: 6, width: 32, height: 32 }),
        label("text", "", "brightTiny", { right: 6, width: SEED_SIZE.width - 64, height: 30 }),
      ],
    ),
  ]);
