import { poolPrize } from "./pool_prize";

export const MEDIUM_SIZE = { width: 220, height: 106 };

const TILE = { x: -64, width: 78, height: 78 };

/** One of the normal prizes. */
export default () =>
  poolPrize("shop_draw_role_middle_item", MEDIUM_SIZE, {
    role: { x: -64, y: -36, scale: 0.4 },
    icon: { ...TILE, y: 2, width: 54, height: 54 },
    quality: TILE,
    count: { x: -54, y: -27, width: 56, height: 26 },
    name: { x: 40, y: 14, width: 114, height: 60 },
    remain: { x: 40, y: -34, width: 116, height: 26 },
  });
