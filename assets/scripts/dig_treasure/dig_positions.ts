import type { Point, Size } from "#engine/geometry";
import { DigTreasureData } from "./dig_treasure_data";

export function getBoardSize(): Size {
  const { width = 0, height = 0 } = DigTreasureData.getTreasureHuntMgr() ?? {};
  return { width: width * DigTreasureData.sideLength, height: height * DigTreasureData.sideLength };
}

/** Upper left corner of a block, relative to the center of the board. */
export function getBlockCorner(block: number): Point {
  const { sideLength } = DigTreasureData;
  const { width, height } = getBoardSize();
  const columns = width / sideLength;
  return {
    x: (block % columns) * sideLength - width / 2,
    y: height / 2 - Math.floor(block / columns) * sideLength,
  };
}

/** Positions of the slots around the chest, by the number of treasures in the layer. */
export const slotPositionsByCount: Readonly<Record<number, readonly (readonly [x: number, y: number])[]>> = {
  4: [
    [-169.63, -46.411],
    [-131.328, 50.109],
    [131.328, 50.109],
    [169.63, -46.411],
  ],
  5: [
    [-169.63, -46.411],
    [-131.328, 50.109],
    [0, 114.571],
    [131.328, 50.109],
    [169.63, -46.411],
  ],
  6: [
    [-169.63, -65.085],
    [-164.658, 18.254],
    [-131.328, 96.244],
    [131.328, 96.244],
    [164.658, 18.254],
    [169.63, -65.085],
  ],
  7: [
    [-169.63, -65.085],
    [-164.658, 18.254],
    [-131.328, 96.244],
    [0, 114.571],
    [131.328, 96.244],
    [164.658, 18.254],
    [169.63, -65.085],
  ],
};
