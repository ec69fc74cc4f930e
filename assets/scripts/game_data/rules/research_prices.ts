import { TIME_ONE_MIN_MSEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GlobalConfigData } from "../tables/global_config_data";

/** Rows of `GlobalConfigData`. */
const [GEMS_PER_MINUTE, LEAST_GEMS] = [5007, 5009];

/** The gems that finish research at once, by the seconds that are left. */
export function finishPrice(settings: GlobalConfigData, left: number) {
  const price = Math.ceil(Math.max(0, left) / TIME_ONE_MIN_SEC) * settings.getInt(GEMS_PER_MINUTE);
  return Math.max(settings.getInt(LEAST_GEMS), price);
}

/** Milliseconds for a stage of so many minutes. Twice the speed takes half the time. */
export const researchTime = (minutes: number, extraSpeed: number) =>
  Math.ceil((minutes * TIME_ONE_MIN_MSEC) / (1 + extraSpeed));
