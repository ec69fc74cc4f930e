import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireIdList, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isMet } from "../unlocks";

const { MainFieldType, TournamentType, WestJourney, FarmStealType, SpecialAssistanceGloopId } = AppConst;

/** Maximum number of gloops in a line-up: three that fight, and three that support them. */
const MAX_GLOOPS = 6;

export function setLineup(record: GamePlayer, type: number, gloopIds: readonly number[]) {
  const lineup = new GameEntity.LineupManager();
  gloopIds.forEach((id, position) => {
    lineup.GloopIds.add(position, id);
  });
  record.LineupMgr.add(type, lineup);
}

/** Returns the IDs of the gloops by slot. The default is the line-up of the main line. */
export function getLineup({ LineupMgr, ChampionMgr }: GamePlayer, type: number): number[] {
  // The gloops for the Rampage Championship are stored in a field of their own.
  const runners = type === TournamentType ? ChampionMgr.BattleBlop.values() : [];
  if (runners.length > 0) return runners;
  return (LineupMgr.get(type) ?? LineupMgr.get(MainFieldType))?.GloopIds.values() ?? [];
}

/** Returns the number of open slots. On the main line, they open one after another. */
function countOpenSlots(record: GamePlayer, type: number) {
  if (type !== MainFieldType) return MAX_GLOOPS;
  const rows = tables.LineupConfigData.getArray();
  const locked = rows.findIndex((row) => !isMet(record, row.UnlockCondition));
  return 1 + (locked < 0 ? rows.length : locked);
}

export function settle({ record }: Player) {
  // Mark the leader in the gloops, too, for code that only sees a single gloop.
  const [leader] = getLineup(record, MainFieldType);
  for (const gloop of record.GloopManager.values()) gloop.isBattle = Number(gloop.ID === leader);
}

export const handlers: Handlers = {
  SetBattleLineup({ record }, { Type, BlopIds }) {
    const type = requireInteger(Type);
    const ids = requireIdList(BlopIds);
    const gloops = ids.filter(Boolean);
    // `FarmStealType` is the highest kind of fight.
    if (type > FarmStealType) throw new RequestError(Code.IllegalParameter);
    const isAvailable = (id: number) =>
      record.GloopManager.get(id) !== undefined || (type === WestJourney && id === SpecialAssistanceGloopId);
    if (gloops.length === 0 || new Set(gloops).size < gloops.length)
      throw new RequestError(Code.IllegalParameter);
    if (!gloops.every(isAvailable)) throw new RequestError(Code.GloopNotOwned);
    if (ids.length > countOpenSlots(record, type)) throw new RequestError(Code.Locked);
    // The main line would stop without a gloop in front.
    if (type === MainFieldType && !ids[0]) throw new RequestError(Code.IllegalParameter);
    setLineup(record, type, ids);
  },
};
