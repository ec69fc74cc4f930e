import { beforeAll, expect, it } from "vitest";
import { Node } from "#engine/node";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallScene } from "#scripts/hall/hall_scene";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

/** Does what the hand points at, as a newcomer would. */
async function followHand(scene: HallScene) {
  const step = GuideManager.current;
  if (!step) return;
  const target = GuideTargetHandler.getTarget(step.target);
  game.tap(target instanceof Node ? target : scene.node);
  await game.play(0.5);
}

const progress = () => {
  const player = GameDataPlayer.getGamePlayer();
  return {
    task: GameDataTask.getCurMainTaskId(),
    stage: player.MaxProgress,
    attack: player.AttackProp.Level,
    health: player.HpProp.Level,
  };
};

it("leads a newcomer by the hand, and keeps what he has reached", { timeout: 60_000 }, async () => {
  const services = startServices();
  services.signIn();
  const scene = await enterHall(game);
  for (let second = 0; second < 100; second++) {
    await game.play(1);
    await followHand(scene);
  }
  const reached = progress();
  // Chapter 1-3, the seventh quest, and what the quests had him buy.
  expect(reached.stage).toBeGreaterThan(220101030);
  expect(reached).toMatchObject({ task: 51010007, attack: 10, health: 10 });

  services.service.close();
  startServices(services.folder).signIn();
  await enterHall(game);
  // The fight goes on at once.
  const kept = progress();
  expect(kept.stage).toBeGreaterThanOrEqual(reached.stage);
  expect({ ...kept, stage: reached.stage }).toEqual(reached);
});
