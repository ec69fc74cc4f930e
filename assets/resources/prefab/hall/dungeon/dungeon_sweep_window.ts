import { field } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 640;

const stepButton = (name: string, image: "minus" | "plus", x: number) =>
  roundButton(name, image, { x, y: -96, width: 64, components: [part("touch_count_node")] });

/** Lets the player choose the number of sweeps. */
export default () =>
  popUp("dungeon_sweep_window", "i18n_338", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    sprite("picture:spr", "", { x: -176, top: 64, width: 150, height: 150 }),
    label("name:lab", "", "heading", { left: 218, top: 88, width: 340, height: 44 }),
    label("level:lab", "", "quiet", { left: 218, top: 140, width: 340, height: 34 }),
    inner("board", { top: 230, width: WIDTH - 64, height: 104 }, [
      node("line", { width: 480, height: 80, components: [rowLayout(14)] }, [
        sprite("icon:spr", "", { width: 76, height: 76 }),
        label("count:lab", "", "heading"),
      ]),
    ]),
    label("caption:lab", "i18n_334", "quiet", { y: -36, width: 300, height: 34 }),
    stepButton("less", "minus", -212),
    field("count", "", { x: -92, y: -96, width: 160, height: 74, maxLength: 3, values: { kind: "number" } }),
    stepButton("more", "plus", 28),
    button("max:but", "blue", "i18n_31070002", { x: 160, y: -96, width: 150, height: 74, size: 28 }),
    button("cancel:but", "blue", "i18n_136", { x: -134, bottom: 38, width: 246, height: 92 }),
    button("sure:but", "green", "i18n_176", { x: 134, bottom: 38, width: 246, height: 92, pays: true }),
  ]);
