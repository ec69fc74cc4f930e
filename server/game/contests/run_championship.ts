import { clock } from "#engine/clock";
import { FINISH_POSITION } from "#scripts/battle/definitions/fight_const";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { requireGloop } from "../bag";
import { getNowInSeconds } from "../days";
import { canHaveWon } from "../fights/claimed_victory";
import { countKills } from "../fights/kills";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireIdList, requireInteger, requireIntegers } from "../request_error";
import { stages, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import type { LeagueSeasons } from "./championship_league";
import { getDivisionRow, runLeague } from "./run_championship_league";

/** The player's latest race. It leads from stage to stage until one isn't won. */
interface Race {
  /** The current stage, or 0 once the race is over. */
  stage: number;
  /** When that stage was sent, in milliseconds. Missing in races of older versions, before 26 December 2026. */
  since?: number;
  /** Response for the previous stage, which the client may request again after a lost connection. */
  told?: { stage: number; pass: number };
}

declare module "../player" {
  interface ServerState {
    runs?: LeagueSeasons & { race?: Race };
  }
}

const UNLOCK_KEY = "RunChampionships";
/** The last rank that is promoted to the next division. */
const LAST_PROMOTED_RANK = 10;
/**
 * Maximum length of a stretch, which is the part of the course that belongs to one stage. Needed for the last
 * stretch, which has no end in the table.
 */
const MAX_STRETCH_LENGTH = 100;
/**
 * Minimum duration, in milliseconds, of a stretch, which is the part of the course that belongs to one stage.
 */
const MIN_STRETCH_MS = 3_000;

const stageTable = tables.FieldStateData;
const lastDivision = Math.max(...Object.keys(tables.ChampionSegmentConfigData.getAll()).map(Number));

export const entries = (player: Player) => runLeague.getEntries(player);

export function settle(player: Player) {
  const { record, serverState } = player;
  if (!isUnlocked(record, UNLOCK_KEY)) return;
  runLeague.updateSeason(player, (lastSeason, rank) => {
    const rise = Number(rank > 0 && rank <= LAST_PROMOTED_RANK);
    const division = Math.min(lastDivision, (lastSeason?.division ?? 1) + rise);
    const score = getDivisionRow(division).StartScore;
    record.ChampionMgr.InitiaScore = score;
    return { division, score };
  });
  if (!isSeasonRunning(player) && serverState.runs?.now.score === 0) runLeague.hideReward(player);
}

function requireRuns({ serverState }: Player) {
  if (!serverState.runs) throw new RequestError(Code.Locked);
  return serverState.runs;
}

const isSeasonRunning = ({ record }: Player) => runLeague.getState(record).isOn;

function setRunners({ record }: Player, ids: readonly number[]) {
  const { ChampionMgr, GloopManager } = record;
  const isTooLong = ids.length > getDivisionRow(ChampionMgr.SegmentId).BlopCount;
  if (ids.length === 0 || isTooLong || new Set(ids).size < ids.length)
    throw new RequestError(Code.IllegalParameter);
  if (!ids.every((id) => GloopManager.get(id))) throw new RequestError(Code.GloopNotOwned);
  const { BattleBlop } = ChampionMgr;
  for (const slot of BattleBlop.keys().map(Number)) if (slot > ids.length) BattleBlop.remove(slot);
  for (const [index, id] of ids.entries()) BattleBlop.add(index + 1, id);
}

/**
 * Returns the score after a stage of the race: it rises by the stage's full length after a victory, otherwise
 * only as far as the last gloop came.
 */
function getScoreAfter(
  { HighLevel: from, LowLevel, BornPos }: TableRow<"FieldStateConfigData">,
  isWon: boolean,
  distance: number,
) {
  const length = Math.min(MAX_STRETCH_LENGTH, LowLevel + 1 - from);
  if (isWon) return from + length;
  const progress = (distance - BornPos) / (FINISH_POSITION - BornPos);
  // `length` - 1, so that a lost stretch never counts as a whole one.
  return from + Math.floor((length - 1) * Math.min(1, Math.max(0, progress)));
}

export const handlers: Handlers = {
  /** Returns the ranking. Between two seasons, only players who ran can see it. */
  Get_Champion_rank(player) {
    const { now } = requireRuns(player);
    const runners = isSeasonRunning(player) || now.score > 0 ? runLeague.getStandings(player, now) : [];
    return { RankInfo: runLeague.encodeRanking(runners), Count: 0 };
  },

  /** Ignores the score that the client sends, because the score depends on the races alone. */
  Update_Champion_rank(player) {
    requireRuns(player);
  },

  Set_Display_Blop_Id({ record }, { BlopId }) {
    record.ChampionMgr.BlopId = requireGloop(record, BlopId).ID;
  },

  Set_Battle_Blop_Id(player, { BlopIds }) {
    requireRuns(player);
    setRunners(player, requireIdList(BlopIds));
  },

  Get_Champion_Rewards(player, { RewardType }) {
    const { now } = requireRuns(player);
    return runLeague.claim(player, now, RewardType);
  },

  /** Starts a race at the stage that belongs to the player's score. */
  EnterChampionMatch(player, { GloopIds }) {
    const runs = requireRuns(player);
    if (!isSeasonRunning(player)) throw new RequestError(Code.JustEnded);
    const ids = requireIntegers(GloopIds);
    setRunners(player, ids);
    const { ChampionMgr } = player.record;
    const [first] = stageTable.findConfigsByLevelType(ChampionMgr.Score, AppConst.TournamentType);
    runs.race = { stage: first?.ID ?? 0, since: clock.now() };
    return { Result: 0, GloopIds: ids, Score: ChampionMgr.Score };
  },

  /**
   * Scores a finished stage of the race. The client sends the result, the stage, the distance, the kills and
   * the replay.
   */
  CheckChampionFightResult(player, _claims, [result, stageId, distance, kills]) {
    const { now, race } = requireRuns(player);
    const { ChampionMgr } = player.record;
    const stage = requireInteger(stageId);
    const createResponse = (pass: number) => ({
      FightId: stage,
      Pass: pass,
      NextId: race?.stage ?? 0,
      CurrScore: ChampionMgr.Score,
    });
    if (race?.told?.stage === stage && race.stage !== stage) return createResponse(race.told.pass);
    const stageRow = stages.getOne(stage);
    if (!race || !stageRow || race.stage !== stage) throw new RequestError(Code.IllegalParameter);

    const availableMs = clock.now() - (race.since ?? 0);
    const isLongEnough = availableMs >= MIN_STRETCH_MS;
    if (isLongEnough) countKills(player, { stage: stageRow, kills: requireInteger(kills) });
    const isClaimed = requireInteger(result) === AppConst.EndReason.Win && isLongEnough;
    const isWon = isClaimed && canHaveWon(player.record, stageRow, { availableMs });
    const score = getScoreAfter(stageRow, isWon, requireInteger(distance));
    // A race that ends after its season doesn't count.
    const isInSeason = isSeasonRunning(player);
    if (isInSeason && score > now.score) Object.assign(now, { score, scoredAt: getNowInSeconds() });
    ChampionMgr.Score = now.score;
    ChampionMgr.MaxScore = Math.max(ChampionMgr.MaxScore, now.score);
    ChampionMgr.LastBattleId = stage;
    race.stage = isInSeason && isWon ? stageRow.NextID : 0;
    race.since = clock.now();
    race.told = { stage, pass: Number(isWon) };
    return createResponse(race.told.pass);
  },
};
