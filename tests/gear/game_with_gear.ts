import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGoods } from "#scripts/entity/roster_records";
import { openGame } from "../support/open_game";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

/** A main quest after all those that unlock slots for gear, skill books and pets. */
const LATE_QUEST_ID = 51010045;

export function setMainProgress(player: GamePlayer, stage: number, quest: number) {
  const { GameSimpleTaskManager: quests } = player;
  player.MaxProgress = stage;
  for (const id of quests.keys()) quests.remove(id);
  quests.add(quest, Object.assign(new GameEntity.GameSimpleTask(), { ID: quest }));
}

/** Starts the game with an advanced player. The test holds the player's record, as the server does. */
export async function openGameWithGear() {
  const game = await openGame();
  const player = new GameEntity.GamePlayer();

  /** Sets the player's progress, which unlocks slots. */
  const setProgress = (stage = ALL_UNLOCKED_STAGE_ID, quest = LATE_QUEST_ID) =>
    setMainProgress(player, stage, quest);
  setProgress();

  /** Sends the changes in the record to the client. */
  const sync = () => game.server.respond("SynData", { Buff: takeDelta(player) });

  return { ...game, player, setProgress, sync };
}

export type GameWithGear = Awaited<ReturnType<typeof openGameWithGear>>;

/** Adds owned items to a map of the record, each with its level and its number of spare copies. */
export function addGoods(
  map: GameObjectMap<GameGoods>,
  ...items: [id: number, Level?: number, Count?: number][]
) {
  for (const [ID, Level = 1, Count = 0] of items)
    map.add(ID, Object.assign(new GameEntity.GameGoods(), { ID, Level, Count }));
}
