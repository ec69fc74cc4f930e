import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { outlined } from "#kit/text";

const SIZE = { width: 92, height: 92 };

/** A gift on an animal's progress bar. The row of gifts is rotated, so each gift is rotated back. */
export default () =>
  node(
    "territory_farm_wheel_reward_item",
    {
      ...SIZE,
      angle: 90,
      components: [
        part("territory_farm_wheel_reward_item", {
          spr0: "images/item/quality_3",
          spr1: "images/item/quality_6",
        }),
      ],
    },
    [
      sprite("stem", "images/kit/tip_arrow", { y: -50, width: 34, height: 22, scaleX: 1 }),
      sprite("bg", "images/item/quality_3", { width: 86, height: 86 }),
      node("item", SIZE, [
        sprite("item_icon", "", { y: 3, width: 62, height: 62 }),
        label("num", "", outlined(20), { x: -4, y: -30, width: 84, height: 26, align: "right" }),
      ]),
      sprite("best", "images/icon/crown", { y: 52, width: 48, height: 48, active: false }),
      sprite("mask", "images/kit/dark", {
        mode: "sliced",
        width: 86,
        height: 86,
        opacity: 120,
        active: false,
      }),
      sprite("lock", "images/icon/lock", { x: 30, y: 30, width: 36, height: 36, active: false }),
      sprite("got", "images/icon/check", { width: 58, height: 58, active: false }),
      node("btn", { ...SIZE, components: [pressable()] }),
    ],
  );
