import type { GamePlayer } from "#scripts/entity/game_player";
import { CrossoverPart, isRunningAt } from "#scripts/game_data/rules/crossover_rules";
import { getNowInSeconds, parseDateSeconds } from "../days";
import type { Player } from "../player";
import { removeQuestPool, restartQuestPool } from "../quest_progress";
import { questsByPool, tables } from "../tables";
import { mailUnclaimedRewards, renewQuestPool } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";

declare module "../player" {
  interface ServerState {
    /** `BeginTime` of the run to which the player's card quests belong. */
    cardQuests?: string;
  }
}

const DAILY_QUEST_POOL = 32;
const WEEKLY_QUEST_POOL = 26;
/** Quest pools in which one quest follows another for as long as the event lasts. */
const ACHIEVEMENT_POOLS = [27, 28, 29, 30, 31];
const QUEST_POOLS = [DAILY_QUEST_POOL, WEEKLY_QUEST_POOL, ...ACHIEVEMENT_POOLS];

const getPartRow = (part: CrossoverPart) => tables.ActivitySubConfigData.getOne(part);

/** Whether a part of the event is open for this player. */
export function isPartOpen(record: GamePlayer, part: CrossoverPart) {
  const isOn = isRunningAt(getPartRow(part), getNowInSeconds(), parseDateSeconds);
  return isOn && isUnlocked(record, "Cooperate");
}

/** Opens the quests when the event begins, and mails unclaimed rewards when it is over. */
export function settle(player: Player) {
  const { record, serverState } = player;
  const run = isPartOpen(record, CrossoverPart.Tasks)
    ? getPartRow(CrossoverPart.Tasks)?.BeginTime
    : undefined;
  if (run === serverState.cardQuests) return;
  mailUnclaimedRewards(
    player,
    QUEST_POOLS.flatMap((pool) => removeQuestPool(record, pool)),
  );
  serverState.cardQuests = run;
  if (!run) return;
  for (const pool of QUEST_POOLS) restartQuestPool(record, pool);
  completeLoginQuests(record);
}

/** Completes the quests for logging in, because the player has already logged in today when they open. */
function completeLoginQuests({ GameSimpleTaskManager: tasks }: GamePlayer) {
  for (const { ID, typeId } of QUEST_POOLS.flatMap((pool) => questsByPool[pool] ?? [])) {
    const task = typeId === "week_sign" ? tasks.get(ID) : undefined;
    if (task) task.count = 1;
  }
}

export const onNewDay = (player: Player) => renewQuests(player, DAILY_QUEST_POOL);
export const onNewWeek = (player: Player) => renewQuests(player, WEEKLY_QUEST_POOL);

function renewQuests(player: Player, pool: number) {
  if (player.serverState.cardQuests) renewQuestPool(player, pool);
}
