import mastery from "#scripts/commons/talents/gamedata_mastery";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { getOrCreateStack } from "#server/game/bag";
import { openGame } from "../support/open_game";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

/**
 * Starts the game with a player who has unlocked both talent trees. The test changes the record in place of
 * the server.
 */
export async function openGameWithTalents() {
  const game = await openGame();
  mastery.serverType = 1;
  mastery.selectMasteryPointId[1] = mastery.selectMasteryPointId[2] = 0;
  const player = new GameEntity.GamePlayer();
  player.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  const { NodeStageMap } = player.MasteryManager;

  /** Sets the bought stages, by talent ID. */
  function setStages(stages: Record<number, number>) {
    for (const [id, stage] of Object.entries(stages)) NodeStageMap.add(Number(id), stage);
  }

  function clearStages() {
    for (const id of NodeStageMap.keys()) NodeStageMap.remove(id);
  }

  const setItemCount = (itemId: number, count: number) => {
    getOrCreateStack(player, itemId).Count = count;
  };

  /** Sends all changes to the client. */
  const sync = () => game.server.respond("SynData", { Buff: takeDelta(player) });

  return { ...game, player, setStages, clearStages, setItemCount, sync };
}

export type GameWithTalents = Awaited<ReturnType<typeof openGameWithTalents>>;
