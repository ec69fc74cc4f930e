import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { openGameWithGear } from "../gear/game_with_gear";

export const LEAF_ID = 19010001;
export const SPROUT_ID = 19010002;

/** Starts the game with a player who has two gloops. */
export async function openGameWithArtifacts() {
  const game = await openGameWithGear();
  for (const ID of [LEAF_ID, SPROUT_ID])
    game.player.GloopManager.add(ID, Object.assign(new GameEntity.GameGloop(), { ID, Level: 1 }));
  return game;
}

/** Sets the number of spare copies, by artifact ID. */
export function setSpareCopies({ ArtifactManager }: GamePlayer, counts: Record<number, number>) {
  for (const [id, Count] of Object.entries(counts))
    ArtifactManager.Artifacts.add(id, Object.assign(new GameEntity.GameGoods(), { ID: Number(id), Count }));
}

export function addAwakenedArtifact(
  { ArtifactManager }: GamePlayer,
  key: number,
  ArtifactID: number,
  Exps = 0,
) {
  const fields = { ArtifactID, Exps };
  ArtifactManager.AwakenArtifacts.add(key, Object.assign(new GameEntity.AwakenArtifactItem(), fields));
}

/** Makes a gloop wear an artifact. With `AwakenArtifact`, `ArtifactId` is the key of an awakened one. */
export function wearArtifact(
  { GloopManager }: GamePlayer,
  gloopId: number,
  ArtifactId: number,
  AwakenArtifact = 0,
) {
  const gloop = GloopManager.get(gloopId);
  if (gloop) Object.assign(gloop, { ArtifactId, AwakenArtifact });
}
