import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, richText, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { starsOfFive } from "./parts";

const WIDTH = 600;

/** Window that presents a mount or a wing after it has gained a star, with the effect of that star. */
export const starUpWindow = (name: string, figure: NodeData, extraNodes: NodeData[] = []) =>
  node(name, DESIGN_SIZE, [
    node("windowNode", { width: 720, height: 1180 }, [
      sprite("light", "images/hall/role/light", {
        y: 190,
        width: 1100,
        height: 1100,
        opacity: 150,
        color: palette.yellow,
      }),
      figure,
      node("titleNode", { y: 500, width: 520, height: 88 }, [
        ribbon("ribbon", "", { width: 520, height: 88, color: "orange", labelName: "back" }),
        label("title:lab", "", "title", { y: 4, width: 380, height: 64 }),
      ]),
      ...starsOfFive("stars", { y: 412, size: 60 }),
      nineSlice("skill", "images/kit/fill_blue", { y: -150, width: WIDTH, height: 190 }, [
        sprite("bg", "images/item/skill_level_1", { left: 20, width: 112, height: 112 }),
        sprite("icon", "", { left: 42, width: 68, height: 68 }),
        label("title:lab", "", outlined(28), { left: 152, top: 16, width: WIDTH - 176 }),
        richText("des:ric", outlined(22), { left: 152, top: 64, maxWidth: WIDTH - 176, lineHeight: 28 }),
      ]),
      inner("attr", { y: -292, width: WIDTH, height: 74, tone: "leaf" }, [
        label("attrName:lab", "", "heading", { left: 30, width: 330 }),
        label("attrValue:lab", "", "heading", { color: palette.gain, right: 30, width: 170 }),
      ]),
      ...extraNodes,
      roundButton("close", "close", { x: 300, y: 506 }),
    ]),
  ]);
