import type { GamePlayer } from "#scripts/entity/game_player";
import { CrossoverPart, runsAt } from "#scripts/game_data/rules/crossover_rules";
import { seconds, secondsAt } from "../days";
import { renewPool, sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import { closePool, openPool } from "../quest_book";
import { questsByPool, tables } from "../tables";
import { isUnlocked } from "../unlocks";

declare module "../player" {
  interface Notes {
    /** `BeginTime` of the run to which the player's card quests belong. */
    cardQuests?: string;
  }
}

const DAY_QUESTS = 32;
const WEEK_QUESTS = 26;
/** In each of these pools, one quest follows another for as long as the event lasts. */
const ACHIEVEMENTS = [27, 28, 29, 30, 31];
const QUESTS = [DAY_QUESTS, WEEK_QUESTS, ...ACHIEVEMENTS];

const partRow = (part: CrossoverPart) => tables.ActivitySubConfigData.getOne(part);

/** Whether a part of the event is open for this player. */
export function isPartOpen(record: GamePlayer, part: CrossoverPart) {
  const isOn = runsAt(partRow(part), seconds(), secondsAt);
  return isOn && isUnlocked(record, "Cooperate");
}

/** Opens the quests when the event begins, and mails unclaimed rewards when it is over. */
export function settle(player: Player) {
  const { record, notes } = player;
  const run = isPartOpen(record, CrossoverPart.Tasks) ? partRow(CrossoverPart.Tasks)?.BeginTime : undefined;
  if (run === notes.cardQuests) return;
  sendLeftovers(
    player,
    QUESTS.flatMap((pool) => closePool(record, pool)),
  );
  notes.cardQuests = run;
  if (!run) return;
  for (const pool of QUESTS) openPool(record, pool);
  countToday(record);
}

/** Completes the quests for logging in, because the player is already here when they open. */
function countToday({ GameSimpleTaskManager: tasks }: GamePlayer) {
  for (const { ID, typeId } of QUESTS.flatMap((pool) => questsByPool[pool] ?? [])) {
    const task = typeId === "week_sign" ? tasks.get(ID) : undefined;
    if (task) task.count = 1;
  }
}

export const newDay = (player: Player) => renew(player, DAY_QUESTS);
export const newWeek = (player: Player) => renew(player, WEEK_QUESTS);

function renew(player: Player, pool: number) {
  if (player.notes.cardQuests) renewPool(player, pool);
}
