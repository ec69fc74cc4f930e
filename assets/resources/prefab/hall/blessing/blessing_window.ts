import { Prefab } from "#engine/prefab";
import { label, node, part, skeleton, sprite } from "#kit/build";
import { goButton, pressable } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp } from "#kit/windows";
import blessingItem, { CELL_SIZE } from "./blessing_item";

const WIDTH = 680;
const HEIGHT = 690;

const fairy = skeleton("fairy", "animation/gloop/dollop", {
  y: HEIGHT / 2 - 14,
  scale: 1.15,
  animation: "win",
});

const gain = (name: string, icon: string, x: number) => [
  sprite(`${name}_icon`, icon, { x: x - 62, width: 46, height: 46 }),
  label(`${name}:lab`, "", "gain", { x: x + 14, width: 100, height: 36, align: "left" }),
];

const components = [part("blessing_window", { cellPrefab: new Prefab(blessingItem()) })];

export default () =>
  popUp(
    "blessing_window",
    "i18n_31010004",
    { width: WIDTH, height: HEIGHT, ribbon: "blue", behind: [fairy], components },
    [
      node("cells", {
        y: 52,
        width: 640,
        height: CELL_SIZE.height,
        components: [part("Layout", { type: "row", spacing: 8 })],
      }),
      inner("vip:but", { bottom: 36, width: 628, height: 92, tone: "sky", components: [pressable(0.98)] }, [
        sprite("ads", "images/icon/ads", { left: 18, width: 66, height: 66 }),
        label("level:lab", "", "heading", { left: 96, width: 110, height: 44 }),
        ...gain("attack", "images/hall/upgrade/attack", 10),
        ...gain("life", "images/hall/upgrade/hp", 164),
        sprite("go", "images/kit/next", { right: 14, width: 52, height: 52 }),
      ]),
      sprite("auto_icon", "images/icon/auto_blessing", { left: 26, top: 20, width: 60, height: 60 }),
      row("promotion", { bottom: -110, width: 628, height: 96, active: false }, [
        label("text", "i18n_250", "strong", { left: 24, width: 380, height: 50 }),
        goButton("go:but", { right: 16, width: 150, height: 76 }),
      ]),
    ],
  );
