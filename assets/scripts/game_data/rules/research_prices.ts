import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GlobalConfigData } from "../tables/global_config_data";

/** Rows of `GlobalConfigData`. */
const [GEMS_PER_MINUTE, LEAST_GEMS] = [5007, 5009];

/** Price in gems for finishing research immediately, with this many seconds left. */
export function finishPrice(settings: GlobalConfigData, left: number) {
  const price = Math.ceil(Math.max(0, left) / TIME_ONE_MIN_SEC) * settings.getInt(GEMS_PER_MINUTE);
  return Math.max(settings.getInt(LEAST_GEMS), price);
}
