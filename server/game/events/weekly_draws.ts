import type { GamePlayer } from "#scripts/entity/game_player";
import { getNowInSeconds } from "../days";
import type { Player } from "../player";
import { removeQuestPool, restartQuestPool } from "../quest_progress";
import { questsByPool, tables } from "../tables";
import { mailUnclaimedRewards, updateEventRun } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";

const { ActivityConfigData } = tables;

/**
 * Events for new players: row in the event table, quest pool, and the part of the record with the end time.
 */
const newcomerEvents = [
  { act: 17, pool: 74, getState: (record: GamePlayer) => record.ActivityManager.NewHandRoleDrawMgr },
  { act: 18, pool: 78, getState: (record: GamePlayer) => record.ActivityManager.NewHandSummonWeekMgr },
];

/**
 * Regular events: row in the event table, a quest pool for each round, and the part of the record with the
 * state.
 */
const regularEvents = [
  { act: 10, pools: [14], getState: (record: GamePlayer) => record.RoleDrawManager },
  { act: 11, pools: [20, 21, 22, 23], getState: (record: GamePlayer) => record.SummonWeekManager },
];

export function settle(player: Player) {
  for (const event of newcomerEvents) updateNewcomerEvent(player, event);
  for (const event of regularEvents) updateRegularEvent(player, event);
}

/** Opens and closes an event that each new player has once. */
function updateNewcomerEvent(player: Player, { act, pool, getState }: (typeof newcomerEvents)[number]) {
  const { record } = player;
  const state = getState(record);
  if (state.EndTime) {
    if (state.EndTime <= getNowInSeconds()) mailUnclaimedRewards(player, removeQuestPool(record, pool));
    return;
  }
  state.ActivityId = act;
  state.EndTime = record.timeManger.CreateTime + 60 * (ActivityConfigData.getField(act, "RunTime") ?? 0);
  if (state.EndTime > getNowInSeconds()) restartQuestPool(record, pool);
}

/**
 * Updates a regular event. Each run begins with its first round. The next round opens once all quests of the
 * current one were claimed.
 */
function updateRegularEvent(player: Player, { act, pools, getState }: (typeof regularEvents)[number]) {
  const { record } = player;
  const row = ActivityConfigData.getOne(act);
  if (!row || !isUnlocked(record, row.ActType)) return;
  const state = getState(record);
  updateEventRun(player, row, {
    edition: state.Version,
    collect: () => pools.flatMap((pool) => removeQuestPool(record, pool)),
    begin(edition) {
      state.Version = edition;
      state.ShowCount = 0;
      restartQuestPool(record, pools[0]);
    },
  });
  const isClaimed = ({ ID }: { ID: number }) => record.GameSimpleTaskManager.get(ID)?.getReward;
  if (state.ShowCount + 1 >= pools.length) return;
  if (!(questsByPool[pools[state.ShowCount]] ?? []).every(isClaimed)) return;
  state.ShowCount++;
  restartQuestPool(record, pools[state.ShowCount]);
}
