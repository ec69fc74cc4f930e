import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GVGParamEnum } from "#scripts/game_data/rules/guild_war_rules";

/**
 * Returns a setting of the guild war, as a number if it is numeric. The cost of a speed-up is always text.
 */
export function getWarSetting(key: GVGParamEnum): number | string | undefined {
  const value = ConfigLoad.GVGParamConfigData.getOne(key)?.Parameter;
  if (value === undefined) {
    Log.e("[GVG]", `getGvgParamValue key: ${key} is null`);
    return undefined;
  }
  const isText = key === GVGParamEnum.MARCH_SPEED_UP_COST || Number.isNaN(Number(value));
  return isText ? value : Number(value);
}

export const getWarNumber = (key: GVGParamEnum) => Number(getWarSetting(key) ?? 0);
