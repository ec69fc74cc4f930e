import "#scripts/client_core/main";
import { beforeAll, expect, it } from "vitest";
import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import type { FightModel } from "#scripts/fight/fight_model";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallScene } from "#scripts/hall/hall_scene";
import { AppConst } from "#scripts/protocol/app_const";
import type { Player } from "#server/game/player";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const { EndReason } = AppConst;
/** Stage 1 of 3-1, after twenty levels with five stages each. */
const GOAL_STAGE_ID = 220103011;

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

/** Completes the guide's first steps, and then disables it. */
async function passGuide(scene: HallScene) {
  for (let second = 0; second < 60; second++) {
    const step = GuideManager.current;
    const target = step && GuideTargetHandler.getTarget(step.target);
    if (step) game.tap(target instanceof Node ? target : scene.node);
    await game.play(1.5);
  }
  SystemInfo.guideOpen = 0;
  GuideManager.interruptGuide();
}

const countNodes = (node: Node): number =>
  node.children.reduce((count, child) => count + countNodes(child), 1);

it("leaves nothing behind on the field in a hundred stages", { timeout: 120_000 }, async () => {
  const { players, service, signIn } = startServices();
  signIn();
  const scene = await enterHall(game);
  const { record } = players.get(1001) as Player;
  await passGuide(scene);
  for (const prop of [record.AttackProp, record.HpProp]) Object.assign(prop, { Level: 20_000 });
  record.MoveSpeedProp.BaseVal = 6;
  service.deliver();
  await game.play(30);
  const field = scene.node.getComponentInChildren("fight_main_layer")?.node as Node;
  const before = countNodes(field);

  const player = GameDataPlayer.getGamePlayer();
  for (let second = 0; second < 1500 && player.MaxProgress < GOAL_STAGE_ID; second++) {
    await game.play(1);
    // After a defeat, a boss only appears when it is called.
    if (second % 30 === 0) Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["boss_fight"]);
  }
  expect(player.MaxProgress).toBeGreaterThanOrEqual(GOAL_STAGE_ID);
  const { roles } = FightManager._fightModel as FightModel;
  const figures = field.find("roleNode")?.children.filter(({ active }) => active).length ?? 0;
  // Some defeated figures may still be falling.
  expect(figures - roles.size).toBeLessThanOrEqual(4);
  expect(countNodes(field)).toBeLessThan(before + 60);
  expect(engine.scene.isValid).toBe(true);
});

it("repeats the stages before a boss that only the client has defeated, and calls it again", async () => {
  const { players, service, signIn } = startServices();
  signIn(1002);
  SystemInfo.guideOpen = 0;
  const { record } = players.get(1002) as Player;
  const boss = 220101055;
  record.CurProgress = record.MaxProgress = boss;
  service.deliver();
  await enterHall(game);
  GuideManager.interruptGuide();

  /** The next stage after each victory. */
  const nextStages: unknown[] = [];
  const onFightEnd = (reason: number, next?: { ID: number }) =>
    reason === EndReason.Win && nextStages.push(next?.ID);
  Notifier.listen(FightEventType.END, onFightEnd, nextStages);
  const player = GameDataPlayer.getGamePlayer();
  for (let second = 0; second < 120; second++) {
    // The server doesn't know of this strength, so it refuses the victories.
    for (const prop of [player.AttackProp, player.HpProp]) prop.BaseVal = 1e9;
    await game.play(1);
    if (second % 20 === 0) Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["boss_fight"]);
  }
  Notifier.ignoreScope(nextStages);
  const rounds = nextStages.join().split([boss, boss - 4, boss - 3].join()).length - 1;
  expect(rounds, nextStages.join()).toBeGreaterThan(1);
  expect(record.MaxProgress).toBe(boss);
});
