import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { getFinishPrice, MINUTES_PER_AD_ROW } from "#scripts/game_data/rules/research_prices";
import { pay } from "../bag";
import type { Bonus } from "../bonus";
import type { Handlers } from "../handler";
import { GEM_ID } from "../items";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger, requireRow } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";

const FIGHT_PROPERTY_TYPE = 1;
/**
 * Area of the bonuses from research. They add up, and multiply those of all other areas. It must not be
 * `GloopBattle`, because fights replace the bonuses in that area with those of the gloop's ring.
 */
const BONUS_AREA = 14;

const getRows = () => Object.values(tables.ResearchData.getAll());
const getStage = (record: GamePlayer, id: number) => record.ResearchManager.UnlockedNodes.get(id)?.Stage ?? 0;

/** Returns the current effects of all researched nodes. */
const getEffects = (record: GamePlayer) =>
  getRows().flatMap(({ ID, AttrType, AttrName, AttrValues }) => {
    const value = AttrValues[getStage(record, ID) - 1];
    return value === undefined ? [] : [{ type: AttrType, prop: AttrName, value }];
  });

export function bonuses(record: GamePlayer): Bonus[] {
  return getEffects(record)
    .filter(({ type }) => type === FIGHT_PROPERTY_TYPE)
    .map(({ prop, value }) => ({ prop, value, area: BONUS_AREA }));
}

function areParentsDone(record: GamePlayer, parents: readonly number[]) {
  return parents.every((id) => {
    const row = tables.ResearchData.getOne(id);
    return !row || getStage(record, id) >= row.StageCount;
  });
}

/** Returns the sum of the player's research effects of one kind, such as "ResearchSpeed". */
export const sumResearch = (record: GamePlayer, kind: string) =>
  getEffects(record)
    .filter(({ prop }) => prop === kind)
    .reduce((sum, { value }) => sum + value, 0);

/** Returns the milliseconds that a research takes. Twice the speed takes half the time. */
const getResearchMs = (record: GamePlayer, minutes: number) =>
  Math.ceil((minutes * TIME_ONE_MIN_MSEC) / (1 + sumResearch(record, "ResearchSpeed")));

/** Completes the current research. */
function complete(record: GamePlayer) {
  const laboratory = record.ResearchManager;
  const NodeId = laboratory.CurResearchNodeId;
  laboratory.UnlockedNodes.getOrCreate(NodeId, { NodeId }).Stage++;
  laboratory.CurResearchNodeId = 0;
  laboratory.CurResearchEndTime = 0;
  advanceQuests(record, "complete_research");
}

/** Returns the milliseconds until the current research is done, or undefined if there is none. */
const getMillisecondsLeft = ({ ResearchManager: laboratory }: GamePlayer) =>
  laboratory.CurResearchNodeId ? Number(laboratory.CurResearchEndTime) - clock.now() : undefined;

function completeIfDue(record: GamePlayer) {
  const remaining = getMillisecondsLeft(record);
  if (remaining !== undefined && remaining <= 0) complete(record);
}

/** Shortens the current research after an ad. */
export function shortenByAd(record: GamePlayer) {
  if ((getMillisecondsLeft(record) ?? 0) <= 0) throw new RequestError(Code.NotServed);
  record.ResearchManager.CurResearchEndTime =
    Number(record.ResearchManager.CurResearchEndTime) - getSetting(MINUTES_PER_AD_ROW) * TIME_ONE_MIN_MSEC;
  completeIfDue(record);
  return {};
}

export const handlers: Handlers = {
  ResearchCenterOpen({ record }) {
    completeIfDue(record);
  },

  ResearchNodeEnhance({ record }, { NodeId, Stage }) {
    if (!isUnlocked(record, "TerritoryMineScience")) throw new RequestError(Code.Locked);
    completeIfDue(record);
    const row = requireRow(tables.ResearchData, NodeId);
    const stage = getStage(record, row.ID);
    const laboratory = record.ResearchManager;
    // Show no error if the client requests a stage that has just been completed, because it may not know yet.
    if (requireInteger(Stage) !== stage + 1) throw new RequestError(Code.NotServed);
    if (stage >= row.StageCount) throw new RequestError(Code.HighestLevel);
    if (!areParentsDone(record, row.ParentIds)) throw new RequestError(Code.Locked);
    if (laboratory.CurResearchNodeId) throw new RequestError(Code.Wait);
    pay(record, [{ itemId: ORE_ID, count: row.OreCosts[stage] }]);
    laboratory.CurResearchNodeId = row.ID;
    laboratory.CurResearchEndTime = clock.now() + getResearchMs(record, row.TimeCosts[stage]);
  },

  ResearchCompleteNow({ record }, { NodeId }) {
    const remainingMs = getMillisecondsLeft(record);
    if (remainingMs === undefined || requireInteger(NodeId) !== record.ResearchManager.CurResearchNodeId)
      throw new RequestError(Code.NotServed);
    if (remainingMs > 0) {
      pay(record, [{ itemId: GEM_ID, count: getFinishPrice(tables.GlobalConfigData, remainingMs / 1000) }]);
    }
    complete(record);
  },
};
