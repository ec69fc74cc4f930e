import { poolPrize } from "./pool_prize";

export const MIDDLE = { width: 220, height: 106 };

const TILE = { x: -60, width: 84, height: 84 };

/** A prize that is in the box many times. */
export default () =>
  poolPrize("shop_draw_role_middle_item", MIDDLE, {
    role: { x: -60, y: -36, scale: 0.4 },
    icon: { ...TILE, y: 2, width: 58, height: 58 },
    quality: TILE,
    count: { x: -48, y: -30, width: 56, height: 26 },
    name: { x: 44, y: 14, width: 120, height: 60 },
    remain: { x: 44, y: -34, width: 116, height: 26 },
  });
