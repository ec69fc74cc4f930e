import { expect, it } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import { ORE_ID } from "#scripts/game_data/rules/mine_rules";
import research from "#scripts/research/gamedata_research";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { openGame } from "../support/open_game";
import { startServices } from "../support/real_services";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

it("completes a stage, from the first tap to its announcement", { timeout: 60_000 }, async () => {
  const game = await openGame();
  const { service, signIn, disconnect, reconnect } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);
  record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  give(record, [{ itemId: ORE_ID, count: 200 }]);
  service.deliver();
  await game.play(0.3);
  expect(research.isRed()).toBe(true);

  const laboratory = await game.openWindow("research_main_window");
  const find = (path: string) => laboratory.node.find(`window.${path}`) as Node;
  game.tap(find("detail.btn_strengthen"));
  await game.play(0.5);
  expect(research.isTechCircleResearching(11)).toBe(true);
  expect(find("progress").active).toBe(true);
  expect(find("tree.view.content.nodes").children[0].find("clock")?.active).toBe(true);

  // The first stage takes a minute.
  await game.play(62);
  await game.findWindow("research_complete_window");
  expect(research.isComplete(11)).toBe(true);
  expect(research.isResearching()).toBe(false);
  expect(find("progress").active).toBe(false);

  // The next stage ends while the connection is lost.
  Object.assign(record.ResearchManager, { CurResearchNodeId: 21, CurResearchEndTime: clock.now() + 2000 });
  service.deliver();
  await game.play(0.5);
  expect(research.isResearching()).toBe(true);
  expect(find("progress").active).toBe(true);
  disconnect();
  await game.play(5);
  reconnect();
  await game.play(1);
  expect(research.isResearching()).toBe(false);
  expect(find("progress").active).toBe(false);
  service.close();
});
