import { beforeAll, expect, it } from "vitest";
import { game as engine } from "#engine/game";
import { bus } from "#scripts/client_core/business";
import { SceneManager } from "#scripts/client_core/scene_manager";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import type { HallScene } from "#scripts/hall/hall_scene";
import { type OpenGame, openGame } from "../support/open_game";
import { startServices } from "../support/real_services";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("carries a newcomer from his first fight on", { timeout: 120_000 }, async () => {
  const services = startServices();
  services.signIn();
  await game.play(0.5);
  SceneManager.run("hall_scene");
  await game.until(() => engine.scene.getComponentInChildren<HallScene>("hall_scene")?.mainView);
  for (let i = 0; i < 20; i++) {
    await game.play(1);
    const me = GameDataPlayer.getGamePlayer();
    console.log(i + 1, me.MaxProgress, GameDataPlayer.getCoinShowItemCount(), GameDataTask.getCurMainTaskId(), GameDataTask.clientTaskCnt, (bus as any).getModule("GuideManager")?.current?.id);
  }
  expect(GameDataPlayer.getGamePlayer().MaxProgress).toBeGreaterThan(220101011);
});
