import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

export const STEP_WIDTH = 176;
const TILE_WIDTH = 104;
const WIDTH = 680;

/** A reward in a row from left to right. `height` leaves space for further nodes below it. */
export const rewardStep = (name: string, height: number, extraNodes: NodeData[] = []) =>
  node(name, { width: STEP_WIDTH, height }, [
    inner("ground", { top: 10, width: STEP_WIDTH - 10, height: height - 20, tone: "sand" }),
    label("level:lab", "", textStyles.strong, { top: 18, width: STEP_WIDTH - 24, height: 32 }),
    sprite("slot", "images/kit/slot", { top: 56, width: TILE_WIDTH, height: TILE_WIDTH }),
    node("item", { top: 56, width: TILE_WIDTH, height: TILE_WIDTH }),
    sprite("box:spr", "", { top: 60, width: 96, height: 96 }),
    node("btn", { top: 56, width: TILE_WIDTH, height: TILE_WIDTH, components: [pressable()] }),
    nineSlice("mask", "images/kit/dark", {
      top: 58,
      width: TILE_WIDTH - 4,
      height: TILE_WIDTH - 4,
      opacity: 120,
    }),
    sprite("check", "images/kit/check", { top: 76, width: 64, height: 64 }),
    bar("progress", { top: 172, width: STEP_WIDTH + 4, height: 26, color: "green", progress: 0 }),
    sprite("arrow", "images/icon/arrow_right", { x: STEP_WIDTH / 2 - 4, top: 168, width: 34, height: 34 }),
    ...extraNodes,
  ]);

/** A window with a list of rewards from left to right, and a line of text above it. */
export const rewardStepsWindow = (name: string, title: string, hint: string, cell: NodeData) => {
  const height = cell.height ?? 0;
  return popUp(name, title, { width: WIDTH, height: height + 190, ribbon: "purple" }, [
    label("hint:lab", hint, textStyles.text, { top: 62, width: WIDTH - 90, height: 62, lineHeight: 29 }),
    table("list", cell, { top: 136, width: WIDTH - 52, height, horizontal: true }),
  ]);
};
