import "#scripts/client_core/main";
import { expect, it } from "vitest";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import "#scripts/debug/main";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { DebugFightInfoWindow } from "#scripts/debug/debug_fight_info_window";
import type { FightConsoleLayer } from "#scripts/debug/fight_console_layer";
import { DebugFightInfo } from "#scripts/fight/debugdata_fight_info_display";
import { FightEventType } from "#scripts/fight/fight_events";
import { debugEntries } from "#scripts/global/definitions/debug_entries";
import { openGame } from "../support/open_game";

it("testers control the units of a fight by hand", async () => {
  const game = await openGame();
  debugEntries.find(({ title }) => title === "进入战斗测试场景")?.callfunc?.();
  const getFighterNodes = () =>
    engine.scene.find("Canvas.fightLayerPre.fight_main_layer.roleNode")?.children ?? [];
  const countActiveFighters = () => getFighterNodes().filter((node: Node) => node.active).length;
  await game.waitUntil(() => countActiveFighters() === 2);
  const console = engine.scene.getComponentInChildren<FightConsoleLayer>("fight_console_layer");
  console?.onAddEnemy();
  expect(countActiveFighters()).toBe(3);
  console?.onStrike();
  console?.onDefeatEnemy();
  await game.waitUntil(() => countActiveFighters() === 2);
  console?.onAutoPlay();
  console?.onAutoPlay();
}, 60_000);

it("the damage statistics list the highest damage first, and stop when their window closes", async () => {
  const game = await openGame();
  const window = await game.openWindow<DebugFightInfoWindow>("debug_fight_info_window");
  const showDamage = (gloopId: number, value: number) =>
    Notifier.trigger(FightEventType.DEBUG_FIGHT_DAMAGE, { gloopId, value });
  showDamage(19010001, 5);
  showDamage(19010002, 20);
  showDamage(19010001, 5);
  expect(DebugFightInfo.getTotals().map(({ gloopId, dealt }) => [gloopId, dealt])).toEqual([
    [19010002, 20],
    [19010001, 10],
  ]);
  Notifier.trigger(FightEventType.DEBUG_FIGHT_RESET);
  expect(DebugFightInfo.enableDebug).toBe(true);
  expect(DebugFightInfo.getTotals()).toEqual([]);
  window.onClickClose();
  expect(DebugFightInfo.enableDebug).toBe(false);
});
