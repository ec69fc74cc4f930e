import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { AppConst } from "#scripts/protocol/app_const";
import type { Player } from "#server/game/player";

declare module "#server/game/player" {
  interface ServerState {
    /** Set once the line-ups that older clients proposed for the Camp and the Farm were removed. */
    hasChosenTeams?: true;
  }
}

const { DomainFight, DomainBBQSmall, DomainBBQMiddle, DomainBBQBig, FarmStealType } = AppConst;
const LAND_FIGHTS = [DomainFight, DomainBBQSmall, DomainBBQMiddle, DomainBBQBig, FarmStealType];

/**
 * Removes line-ups for the Camp and the Farm that only contain the first gloop. Clients before 27 December 2026 also
 * proposed them for the player's own camp, which then had a single defender.
 */
export function settle({ record, serverState }: Player) {
  if (serverState.hasChosenTeams) return;
  serverState.hasChosenTeams = true;
  for (const type of LAND_FIGHTS) {
    const gloops = record.LineupMgr.get(type)?.GloopIds.values().filter(Boolean) ?? [];
    if (gloops.length === 1 && gloops[0] === FIRST_GLOOP_ID) record.LineupMgr.remove(type);
  }
}
