import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { getOrCreateStack } from "#server/game/bag";
import { openGame } from "../support/open_game";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

/**
 * Starts the game with a player who has unlocked the laboratory. The test changes the record in place of the
 * server.
 */
export async function openGameWithResearch() {
  const game = await openGame();
  const player = new GameEntity.GamePlayer();
  player.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  const research = player.ResearchManager;

  /** Sets the completed stages, by node ID. */
  function setStages(stages: Record<number, number>) {
    for (const [id, Stage] of Object.entries(stages))
      research.UnlockedNodes.add(
        id,
        Object.assign(new GameEntity.ResearchNode(), { NodeId: Number(id), Stage }),
      );
  }

  function startResearch(id: number, end: number) {
    research.CurResearchNodeId = id;
    research.CurResearchEndTime = end;
  }

  const setOreCount = (count: number) => {
    getOrCreateStack(player, ORE_ID).Count = count;
  };

  /** Sends all changes to the client. */
  const sync = () => game.server.respond("SynData", { Buff: takeDelta(player) });

  return { ...game, player, setStages, startResearch, setOreCount, sync };
}

export type GameWithResearch = Awaited<ReturnType<typeof openGameWithResearch>>;
