import { parseItems } from "#scripts/game_data/tables/items";
import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";
import { mailUnclaimedRewards } from "#server/game/unclaimed_rewards";
import { findStacks } from "./find_stacks";

declare module "#server/game/player" {
  interface ServerState {
    /** Set once the player's unclaimed chests have been doubled. */
    hasCurrentTokenChests?: true;
  }
}

/** Goals of the Token Coin Fest whose chests contained twice as much in versions before 2 January 2027. */
const GOAL_IDS = [5, 6];

/** Adds a second chest to each one that the player has earned there and not claimed yet. Runs once per player. */
export function settle(player: Player) {
  const { record, serverState } = player;
  if (serverState.hasCurrentTokenChests) return;
  serverState.hasCurrentTokenChests = true;
  const { GameTokenNum, ProgressRewards } = record.ActivityManager.GameTokenActMgr;
  const goals = tables.DBProcessConfigData.getArray().filter(({ ID }) => GOAL_IDS.includes(ID));
  for (const { itemId } of goals.flatMap(({ reward }) => parseItems(reward)))
    for (const chests of findStacks(record, itemId)) chests.Count *= 2;
  const reached = goals.filter(({ ID, count }) => GameTokenNum >= count && !ProgressRewards.get(ID));
  mailUnclaimedRewards(
    player,
    reached.flatMap(({ reward }) => parseItems(reward)),
  );
}
