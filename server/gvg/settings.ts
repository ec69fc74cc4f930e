import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { GVGParamEnum, type GVGTimeNodeType, timeNodeIn } from "#scripts/game_data/rules/guild_war_rules";
import { midnightBefore, seconds, timeZone } from "#server/game/days";
import { tables } from "#server/game/tables";

export const warSetting = (name: keyof typeof GVGParamEnum) =>
  Number(tables.GVGParamConfigData.getOne(GVGParamEnum[name])?.Parameter);

/** The Monday on which this week began, at midnight, in seconds. */
export function monday() {
  const today = midnightBefore(seconds());
  // Day 0 was a Thursday.
  const weekday = (Math.round((today + timeZone() * TIME_ONE_HOUR_SEC) / TIME_ONE_DAY_SEC) + 3) % 7;
  return today - weekday * TIME_ONE_DAY_SEC;
}

/** When a phase of this week's war is, in seconds. */
export function warTime(phase: GVGTimeNodeType) {
  const row = tables.GVGTimeConfigData.getOne(phase);
  if (!row) throw new Error(`The war has no phase ${phase}.`);
  return timeNodeIn(monday(), row);
}

export const startOf = (phase: GVGTimeNodeType) => warTime(phase).startTs;
