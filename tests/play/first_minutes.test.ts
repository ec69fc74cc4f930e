import { beforeEach, expect, it } from "vitest";
import { clock } from "#engine/clock";
import { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallScene } from "#scripts/hall/hall_scene";
import { sendRequest } from "#scripts/protocol/send_request";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";
import { closeWindow, PlayerTouches } from "./player_touches";

/** Seconds that a new player needs to find the pointer's target. */
const FINDING_SECONDS = 2.5;
/** Seconds that a new player needs to read a line. */
const READING_SECONDS = 5;
/** Seconds for which a new player looks at a window. */
const LOOKING_SECONDS = 6;
const MINUTE_MS = 60_000;
/** The second and last of the early quests for a dungeon victory. */
const SECOND_DUNGEON_QUEST_ID = 51010038;
/** Matches the IDs of book skills in fights. */
const BOOK_SKILL = /^914/;

let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
  // Restart the tutorial, which would continue with the last player's step.
  Object.assign(GuideManager, { current: undefined, guideTriggered: false });
}, 60_000);

/** Taps the target of the tutorial's pointer, as a new player would. */
async function followPointer(scene: HallScene) {
  const step = GuideManager.current;
  if (!step) return;
  const target = GuideTargetHandler.getTarget(step.target);
  game.tap(target instanceof Node ? target : scene.node);
  await game.play(0.5);
}

const getProgress = () => {
  const player = GameDataPlayer.getGamePlayer();
  return {
    task: GameDataTask.getCurMainTaskId(),
    stage: player.MaxProgress,
    attack: player.AttackProp.Level,
    health: player.HpProp.Level,
  };
};

it("guides a new player, and keeps their progress after a restart", { timeout: 180_000 }, async () => {
  const services = startServices();
  services.signIn();
  const scene = await enterHall(game);
  for (let second = 0; second < 100; second++) {
    await game.play(1);
    await followPointer(scene);
  }
  const reached = getProgress();
  // At least on level 1-3, at the ninth quest, with the upgrades that the quests required.
  expect(reached.stage).toBeGreaterThan(220101030);
  expect(reached).toMatchObject({ task: 51010009, attack: 10, health: 10 });

  services.service.close();
  startServices(services.folder).signIn();
  await enterHall(game);
  // The fight continues immediately, so the stage may be higher.
  const savedProgress = getProgress();
  expect(savedProgress.stage).toBeGreaterThanOrEqual(reached.stage);
  expect({ ...savedProgress, stage: reached.stage }).toEqual(reached);
});

/** Plays at a new player's pace, and only follows the pointer. */
async function playLikeNewPlayer(hall: HallScene, isOver: () => boolean, minutes: number) {
  const playerTouches = new PlayerTouches(game, hall);
  const end = clock.steady() + minutes * MINUTE_MS;
  for (let idle = 0; !isOver() && clock.steady() < end; ) {
    const step = GuideManager.current;
    const windows = ViewFactory.getAllViews(true);
    if (step && (step.isForced() || windows.length === 0)) {
      idle = 0;
      await game.play(step.isDialog() ? READING_SECONDS : FINDING_SECONDS);
      if (step !== GuideManager.current) continue;
      const target = GuideTargetHandler.getTarget(step.target);
      if (step.target?.prop) await playerTouches.upgrade(step.target.prop);
      else if (target) await playerTouches.tapOrScroll(target);
      else game.tap(hall.node);
    }
    await game.play(1);
    idle++;
    if (windows.length === 0 || idle <= LOOKING_SECONDS) continue;
    for (const window of windows) closeWindow(window);
    idle = 0;
  }
}

it("a new player who takes time to read sees a skill in a fight within ten minutes, and then wins two dungeons and summons a second hero", {
  timeout: 180_000,
}, async () => {
  const { service, signIn } = startServices();
  signIn();
  const hall = await enterHall(game);
  let isSeen = false;
  const watch = (_team: number, _unit: number, skill: number) => {
    isSeen ||= BOOK_SKILL.test(`${skill}`);
  };
  Notifier.listen(FightEventType.SKILL_USED, watch, game);
  await playLikeNewPlayer(hall, () => isSeen, 10);
  expect({ isSeen, ...getProgress() }).toMatchObject({ isSeen: true });

  // After a defeat, the player would have to wait for more strength, because the quest offers nothing else.
  await playLikeNewPlayer(hall, () => getProgress().task > SECOND_DUNGEON_QUEST_ID, 10);
  expect(getProgress().task).toBeGreaterThan(SECOND_DUNGEON_QUEST_ID);
  const summon = sendRequest("RoleDraw", { DrawCount: 10 });
  await game.play(1);
  expect((await summon).Code).toBe(0);
  expect(GameDataPlayer.getGamePlayer().GloopManager.size).toBeGreaterThan(1);
  service.close();
});
