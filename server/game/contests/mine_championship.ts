import { requireGloop } from "../bag";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import type { LeagueSeasons } from "./championship_league";
import { digLeague, getNextDivision } from "./mine_championship_league";

declare module "../player" {
  interface ServerState {
    digs?: LeagueSeasons;
  }
}

const UNLOCK_KEY = "MineChampionships";
const FIRST_DIVISION_ID = 1001;

const oreKinds = Object.values(tables.MineFightScoreConfigData.getAll());

export const entries = (player: Player) => digLeague.getEntries(player);

export function settle(player: Player) {
  const { record } = player;
  if (!isUnlocked(record, UNLOCK_KEY)) return;
  digLeague.updateSeason(player, (lastSeason, rank) => {
    record.MineChampionMgr.RewardStatistics.clear();
    return {
      division: lastSeason ? getNextDivision(lastSeason.division, rank) : FIRST_DIVISION_ID,
      score: 0,
    };
  });
}

/** Adds the score for ores that the player has dug out. `ores` are their IDs in the ore table. */
export function scoreOres(player: Player, ores: readonly number[]) {
  const { record, serverState } = player;
  if (!serverState.digs || !digLeague.getState(record).isOn) return;
  const { now } = serverState.digs;
  const { RewardStatistics } = record.MineChampionMgr;
  for (const ore of ores) {
    const kind = oreKinds.find(({ MineOreID }) => MineOreID.includes(ore));
    if (!kind) continue;
    RewardStatistics.add(kind.ID, Number(RewardStatistics.get(kind.ID) ?? 0) + 1);
    now.score += kind.MineScore;
    now.scoredAt = getNowInSeconds();
  }
  record.MineChampionMgr.Score = now.score;
}

function requireSeason({ serverState }: Player) {
  if (!serverState.digs) throw new RequestError(Code.Locked);
  return serverState.digs.now;
}

export const handlers: Handlers = {
  /** Returns the ranking. Between two seasons, only players who have dug can see it. */
  Get_Mine_Champion_rank(player) {
    const now = player.serverState.digs?.now;
    // Refuse without a message, because clients request this at every login.
    if (!now || (!digLeague.getState(player.record).isOn && now.score === 0))
      throw new RequestError(Code.EventOver);
    return { RankInfo: digLeague.encodeRanking(digLeague.getStandings(player, now)), Count: 0 };
  },

  /** Ignores the score that the client sends, because the score depends on the digs alone. */
  Update_Mine_Champion_rank(player) {
    requireSeason(player);
  },

  Get_Mine_Champion_Rewards(player, { RewardType }) {
    return digLeague.claim(player, requireSeason(player), RewardType);
  },

  Set_Mine_Display_Blop_Id({ record }, { BlopId }) {
    record.MineChampionMgr.BlopId = requireGloop(record, BlopId).ID;
  },
};
