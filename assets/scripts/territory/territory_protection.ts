import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getProtectionSecondsLeft } from "#scripts/game_data/rules/territory_rules";
import { GF } from "#scripts/global/definitions/global_functions";

/** Whether a player can't be attacked yet because they are new. If so, shows for how long. */
export function isProtectedNow({ CreateTime }: { CreateTime?: number }) {
  const hours = ConfigLoad.LandVassalConfigData.getOne(1)?.protectTime ?? 0;
  const secondsLeft = getProtectionSecondsLeft(Number(CreateTime ?? 0), hours, ServerTime.getServerTime());
  if (secondsLeft > 0) GF.showTip(`i18n_13225(${TimeUtils.getFormatTime(secondsLeft)})`);
  return secondsLeft > 0;
}
