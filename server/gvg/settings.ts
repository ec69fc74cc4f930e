import { GVGParamEnum, type GVGTimeNodeType, getTimeNode } from "#scripts/game_data/rules/guild_war_rules";
import { getWeekStart } from "#server/game/days";
import { tables } from "#server/game/tables";

export const getWarSetting = (name: keyof typeof GVGParamEnum) =>
  Number(tables.GVGParamConfigData.getOne(GVGParamEnum[name])?.Parameter);

/** Returns the start and end of a phase in this week's war, in seconds. */
export function getPhaseTime(phase: GVGTimeNodeType) {
  const row = tables.GVGTimeConfigData.getOne(phase);
  if (!row) throw new Error(`GVGTimeConfigData has no phase ${phase} of the guild war.`);
  return getTimeNode(getWeekStart(), row);
}

export const getPhaseStart = (phase: GVGTimeNodeType) => getPhaseTime(phase).startTs;
