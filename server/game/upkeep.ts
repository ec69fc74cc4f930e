import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { nextDay, nextWeek, resetNear } from "./days";
import { features } from "./features";
import type { Player } from "./player";
import { refreshProperties } from "./properties";
import { happened, measureQuests } from "./quest_book";

/** Begins the player's day, and maybe week, when the last one is over. */
export function startDayIfDue(player: Player) {
  const { record, players } = player;
  players.touch(player);
  const times = record.timeManger;
  if (clock.now() < resetNear(times.dailyTaskResetTime)) return keepWithin(times);
  times.dailyTaskResetTime = nextDay();
  for (const feature of features) feature.newDay?.(player);
  if (clock.now() >= resetNear(1000 * times.dailyWeekTaskResetTime)) {
    times.dailyWeekTaskResetTime = nextWeek() / 1000;
    for (const feature of features) feature.newWeek?.(player);
  }
  happened(record, "week_sign");
}

/** A clock that ran ahead for a moment has told of days that are still to come. */
function keepWithin(times: GamePlayer["timeManger"]) {
  const [day, week] = [nextDay(), nextWeek() / 1000];
  if (times.dailyTaskResetTime > day) times.dailyTaskResetTime = day;
  if (times.dailyWeekTaskResetTime > week) times.dailyWeekTaskResetTime = week;
}

/** Brings up to date what follows from the rest of the record. */
export function settle(player: Player) {
  const { record, players } = player;
  players.touch(player);
  for (const feature of features) feature.settle?.(player);
  refreshProperties(
    record,
    features.flatMap((feature) => feature.bonuses?.(record) ?? []),
  );
  measureQuests(record);
}
