import type { NodeData } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 600;

/**
 * The rewards of a dungeon, with its image above the panel. `middle` is between the dungeon's name and the
 * rewards.
 */
export function resultWindow(name: string, title: string, height: number, middle: NodeData[]) {
  return popUp(name, title, { width: WIDTH, height, y: -40, hideClose: true, ribbon: "orange" }, [
    sprite("picture:spr", "", { y: height / 2 + 150, width: 210, height: 210 }),
    label("name:lab", "", "heading", { top: 62, width: 500, height: 44 }),
    label("level:lab", "", "quiet", { top: 108, width: 140, height: 34 }),
    nineSlice("sweeps", "images/kit/level_tag", { x: 168, top: 104, width: 186, height: 42, active: false }, [
      label("text:lab", "", outlined(21), { width: 168, height: 32 }),
    ]),
    ...middle,
    inner("board", { bottom: 164, width: WIDTH - 64, height: 156 }),
    node("rewards", {
      bottom: 164,
      width: WIDTH - 84,
      height: 156,
      components: [part("Layout", { type: "row", spacing: 22 })],
    }),
    button("ok:but", "green", "i18n_27", { bottom: 38, width: 280, height: 100 }),
  ]);
}
