import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { isInRankRange } from "#scripts/game_data/tables/rank_ranges";
import { countItem, getOrCreateStack } from "../bag";
import { type FinalRank, fixRanks, getRank } from "../contests/rankings";
import { getNowInSeconds } from "../days";
import { encodeList } from "../encode_list";
import type { Handlers } from "../handler";
import { getAvatarFields } from "../inhabitants/player_summary";
import { sendMail } from "../mail";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { addQuest, removeQuestPool, startEventQuestPool } from "../quest_progress";
import { takeSpending } from "../spending";
import { getSetting, loadedTables, questsByPool, tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";
import { getAdventurerStandings, getListName } from "./adventurer_standings";
import { getEventState } from "./event_times";

export interface Adventure extends FinalRank {
  season: number;
  /** Remaining fraction of a point, which counts for the next one. */
  rest: number;
  /** The final score, once the last stage is over. */
  final?: number;
  /**
   * Minimum score in the ranking, for a player who had a rank before an update; 0 for all others. Missing in a
   * season from an older version, until its points are raised.
   */
  minScore?: number;
}

declare module "../player" {
  interface ServerState {
    adventure?: Adventure;
  }
}

const UNLOCK_KEY = "ultimateAdventurer2";
/** Items that stand for the points from stages and from quests. */
export const [STAGE_POINTS_ID, QUEST_POINTS_ID] = [8000025, 8000033].map(getSetting);
const MIN_SERVER_AGE_SECONDS = getSetting(8000026) * TIME_ONE_HOUR_SEC;
const RESULTS_MAIL_ID = 13;

const [event] = tables.ActivityConfigData.getCfgsByType("ultimateAdventurer") ?? [];
/** Variants of a season, with their stages, quests and prizes. The seasons use them in turn. */
const acts = loadedTables.UltimateAdventurerConfigData ?? [];
const stages = new Map(
  (loadedTables.UltimateAdventurerStageConfigData ?? []).map((stage) => [stage.ID, stage]),
);

/** Returns the current season, or the last one during a break. `act` is the variant of the season. */
function getCurrentSeason(record: GamePlayer) {
  const { loopNum, loopStart } = getEventState(record, event);
  const act = acts[Math.max(0, loopNum - 1) % acts.length];
  return { season: loopNum, seasonStart: loopStart, act };
}

/** Returns the competitive stages that have begun, and whether the last of them is still running. */
function getStartedStages({ act, seasonStart }: ReturnType<typeof getCurrentSeason>) {
  let stageStart = seasonStart;
  const startedStages = act.StageGroup.slice(0, -1).flatMap((id) => {
    const stage = stages.get(id);
    if (!stage || stageStart > getNowInSeconds()) return [];
    stageStart += stage.StageTime * TIME_ONE_HOUR_SEC;
    return stage;
  });
  return { startedStages, isOn: startedStages.length > 0 && stageStart > getNowInSeconds() };
}

const isOpenForPlayer = (record: GamePlayer) =>
  isUnlocked(record, UNLOCK_KEY) &&
  getNowInSeconds() - record.UgcManager.serverOpenTime / 1000 >= MIN_SERVER_AGE_SECONDS;

export const getScore = (record: GamePlayer) =>
  countItem(record, STAGE_POINTS_ID) + countItem(record, QUEST_POINTS_ID);

const getRankedScore = (record: GamePlayer, { minScore = 0 }: Adventure) =>
  Math.max(minScore, getScore(record));

export function entries({ record, serverState: { adventure } }: Player): ListEntry[] {
  if (!adventure) return [];
  return [
    { list: getListName(adventure.season), score: adventure.final ?? getRankedScore(record, adventure) },
  ];
}

export function settle(player: Player) {
  const { record, serverState } = player;
  const spending = takeSpending(record);
  if (!isOpenForPlayer(record)) return;
  const currentSeason = getCurrentSeason(record);
  if (currentSeason.season === 0) return;
  if (serverState.adventure?.season !== currentSeason.season) beginSeason(player, currentSeason);
  const { startedStages, isOn } = getStartedStages(currentSeason);
  if (!isOn) return endSeason(player);
  const todaysPool =
    currentSeason.act.DayTaskGroup[
      Math.floor((getNowInSeconds() - currentSeason.seasonStart) / TIME_ONE_DAY_SEC)
    ];
  const openPools = [todaysPool, ...startedStages.map(({ TargetGroup }) => TargetGroup)].filter(Boolean);
  updateQuests(player, openPools);
  addStagePoints(player, startedStages[startedStages.length - 1], spending);
}

function beginSeason(player: Player, { season, act, seasonStart }: ReturnType<typeof getCurrentSeason>) {
  const { record, serverState } = player;
  // Pay the last season's rewards to a player who was away when it ended.
  endSeason(player);
  for (const points of [STAGE_POINTS_ID, QUEST_POINTS_ID]) {
    getOrCreateStack(record, points).Count = 0;
    // Remove points from the last season's unclaimed mails, too.
    for (const { MailRewards } of record.MailMgr.Mails.values()) MailRewards.remove(points);
  }
  serverState.adventure = { season, rest: 0, minScore: 0 };
  Object.assign(record.ActivityManager.AdventurerActManager, {
    ActId: act.ID,
    StartTime: seasonStart,
    Version: season,
  });
}

/** Ends a season once: mails the prize for the player's rank, and all unclaimed rewards. */
function endSeason(player: Player) {
  const { record, serverState, players } = player;
  const { adventure } = serverState;
  if (!adventure || adventure.final !== undefined) return;
  updateQuests(player, []);
  adventure.final = getRankedScore(record, adventure);
  const { season } = adventure;
  fixRanks(player, getListName(season), adventure, () => getAdventurerStandings(players, season, 1));
  const { place = 0 } = adventure;
  const act = record.ActivityManager.AdventurerActManager.ActId;
  const prize = loadedTables.UltimateAdventurerRewardConfigData?.find(
    ({ ActId, Ranking }) => ActId === act && isInRankRange(Ranking, place),
  );
  if (place > 0 && prize) sendMail(player, RESULTS_MAIL_ID, parseItems(prize.Items));
}

/** Opens the quests of the day and of the stages, and closes those that are over. */
function updateQuests(player: Player, openPools: readonly number[]) {
  const { record } = player;
  const isOpen = (pool: number) =>
    record.GameSimpleTaskManager.get(questsByPool[pool]?.[0]?.ID ?? 0) !== undefined;
  const allPools = acts.flatMap(({ DayTaskGroup, StageGroup }) => [
    ...DayTaskGroup,
    ...StageGroup.map((id) => stages.get(id)?.TargetGroup ?? 0),
  ]);
  const endedPools = allPools.filter((pool) => !openPools.includes(pool) && isOpen(pool));
  if (endedPools.length > 0)
    mailUnclaimedRewards(
      player,
      endedPools.flatMap((pool) => removeQuestPool(record, pool)),
    );
  for (const pool of openPools) {
    if (!isOpen(pool)) startEventQuestPool(record, pool);
    // Add quests that are new in the tables since the pool was opened.
    for (const quest of questsByPool[pool] ?? [])
      if (!record.GameSimpleTaskManager.get(quest.ID)) addQuest(record, quest);
  }
}

/** Adds the points for spent items. Each stage counts different items. */
function addStagePoints(
  { record, serverState }: Player,
  { ScoreEvent }: { ScoreEvent: string },
  spentCounts: ReadonlyMap<number, number>,
) {
  if (!serverState.adventure || spentCounts.size === 0) return;
  const pointsPerItem = ScoreEvent.split(";").map((pair) => pair.split(",").map(Number));
  const points = pointsPerItem.reduce((sum, [item, value]) => sum + (spentCounts.get(item) ?? 0) * value, 0);
  const total = Number((serverState.adventure.rest + points).toFixed(3));
  serverState.adventure.rest = total % 1;
  if (total >= 1) getOrCreateStack(record, STAGE_POINTS_ID).Count += Math.floor(total);
}

export const handlers: Handlers = {
  GetAdventurerInfo({ record }) {
    const { season, seasonStart, act } = getCurrentSeason(record);
    return { Issue: season, ActId: act.ID, StartTime: seasonStart };
  },

  GetAdventurerRank({ id, players, record }) {
    const { season, seasonStart, act } = getCurrentSeason(record);
    const length = act.StageGroup.slice(0, -1).reduce(
      (sum, stage) => sum + (stages.get(stage)?.StageTime ?? 0) * TIME_ONE_HOUR_SEC,
      0,
    );
    const standings = getAdventurerStandings(
      players,
      season,
      Math.min(1, (getNowInSeconds() - seasonStart) / length),
    );
    const entries = standings.map(({ person, score }) => {
      const entry = Object.assign(new GameEntity.AdventurerRankInfo(), {
        Uid: person.id,
        ServerId: person.summary.server,
        Name: person.name,
        ...getAvatarFields(person.summary),
        Score: score,
      });
      return entry.MsgWriteAll();
    });
    return { RankInfo: encodeList(entries), RankIndex: getRank(standings, id) };
  },
};
