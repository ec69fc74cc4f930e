import { poolPrize } from "./pool_prize";

export const LARGE_PRIZE_SIZE = { width: 162, height: 240 };

/** A special prize of a hero pool, on a large card. */
export default () =>
  poolPrize("shop_draw_role_big_item", LARGE_PRIZE_SIZE, {
    role: { y: -48, scale: 0.6 },
    icon: { y: 10, width: 100, height: 100 },
    quality: { x: -46, y: 92, scale: 0.7 },
    count: { x: 30, y: -30, width: 80, height: 28 },
    name: { y: -74, width: LARGE_PRIZE_SIZE.width - 18, height: 34 },
    remain: { y: -100, width: 100, height: 24 },
  });
