import { poolPrize } from "./pool_prize";

export const MEDIUM_PRIZE_SIZE = { width: 220, height: 106 };

const TILE_AREA = { x: -64, width: 78, height: 78 };

/** A normal prize of a hero pool, on a smaller card. */
export default () =>
  poolPrize("shop_draw_role_middle_item", MEDIUM_PRIZE_SIZE, {
    role: { x: -64, y: -36, scale: 0.4 },
    icon: { ...TILE_AREA, y: 2, width: 54, height: 54 },
    quality: TILE_AREA,
    count: { x: -54, y: -27, width: 56, height: 26 },
    name: { x: 40, y: 14, width: 114, height: 60 },
    remain: { x: 40, y: -34, width: 116, height: 26 },
  });
