import type { Point } from "#engine/geometry";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { Util } from "#scripts/global/definitions/util";

/** `itemDetailType` of a mount. */
export enum MountItemType {
  /** Represents a tier. All players go through the tiers in order. */
  Junior = 1,
  /** Gains stars by using up copies of itself. */
  Senior = 2,
}

export const MountConst = {
  /** Path of the images for skill types, without the number of the type. */
  typePath: "images/hall/mount/type_",
  /** Skill types, in slot order. */
  skillType: [1, 2, 3],
} as const;

/** The figure of a mount. It is drawn in two halves, with the rider between them. */
export interface MountFigure {
  front: string;
  back: string;
  /** Height by which the rider is lifted. */
  offsetY: number;
  /** Additional offset of the mount and its rider outside of fights; null for none. */
  uiOffsetXY: Point | null;
  shadowOffsetX: number;
  shadowOffsetY: number;
  shadowWidth: number;
  scale: number;
}

/** Reads a bonus such as "AttackProp:0.1". */
export function parseBonus(bonus: string) {
  const [prop, value] = bonus.split(":");
  return {
    name: GameDataConst.FightBaseProp[prop]?.name ?? "",
    value: `${Util.formatNumber(100 * Number(value))}%`,
  };
}
