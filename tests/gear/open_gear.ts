import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGoods } from "#scripts/entity/roster_records";
import { openGame } from "../support/open_game";

/** The last main quest, and a stage behind all others: they open everything there is. */
const LAST_QUEST = 51010045;
const LAST_STAGE = 220999999;

export function comeTo(player: GamePlayer, stage: number, quest: number) {
  const { GameSimpleTaskManager: quests } = player;
  player.MaxProgress = stage;
  for (const id of quests.keys()) quests.remove(id);
  quests.add(quest, Object.assign(new GameEntity.GameSimpleTask(), { ID: quest }));
}

/** The game with a player who has come far; the test keeps his record, as the server does. */
export async function openGear() {
  const game = await openGame();
  const player = new GameEntity.GamePlayer();

  /** How far the player is decides about the slots that are open. */
  const reach = (stage = LAST_STAGE, quest = LAST_QUEST) => comeTo(player, stage, quest);
  reach();

  /** Lets the client know what has changed. */
  const sync = () => game.server.answer("SynData", { Buff: takeDelta(player) });

  return { ...game, player, reach, sync };
}

export type OpenGear = Awaited<ReturnType<typeof openGear>>;

/** Puts items on a shelf, each with its level and its spare copies. */
export function own(
  shelf: GameObjectMap<GameGoods>,
  ...items: [id: number, Level?: number, Count?: number][]
) {
  for (const [ID, Level = 1, Count = 0] of items)
    shelf.add(ID, Object.assign(new GameEntity.GameGoods(), { ID, Level, Count }));
}
