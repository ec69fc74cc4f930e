import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GlobalConfigData } from "../tables/global_config_data";

/** Row of `GlobalConfigData` with the minutes that an ad saves. */
export const MINUTES_PER_AD_ROW = 5008;

const GEMS_PER_MINUTE_ROW = 5007;
const MIN_GEMS_ROW = 5009;

/** Returns the price in gems for finishing research immediately, with this many seconds left. */
export function getFinishPrice(settings: GlobalConfigData, secondsLeft: number) {
  const price = Math.ceil(Math.max(0, secondsLeft) / TIME_ONE_MIN_SEC) * settings.getInt(GEMS_PER_MINUTE_ROW);
  return Math.max(settings.getInt(MIN_GEMS_ROW), price);
}
