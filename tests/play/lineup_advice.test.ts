import { beforeAll, expect, it } from "vitest";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { LineupRecommend } from "#scripts/lineup_recommend/lineup_recommend";
import { LineupRecommendCell } from "#scripts/lineup_recommend/lineup_recommend_cell";
import type { LineupRecommendWindow } from "#scripts/lineup_recommend/lineup_recommend_window";
import { addGloop } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { sendRequest } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("rewards a recommended team once when the player owns all of it", { timeout: 60_000 }, async () => {
  const { players, service, signIn } = startServices();
  signIn();
  await enterHall(game);
  const [team] = LineupRecommend.getSoreConfigs();
  const player = players.get(1001) as Player;
  const { record } = player;
  const ids = team.GloopId.split(",").map(Number);
  // Every player has the team's first gloop. The second one is still missing.
  for (const id of ids.slice(2)) addGloop(record, id);
  service.deliver();
  const window = await game.openWindow<LineupRecommendWindow>("lineup_recommend_window" as never);
  const cell = await game.waitUntil(() => window.node.getComponentInChildren(LineupRecommendCell));
  await game.play(0.3);
  expect(cell.nameLabel.text).toBe("Starter Squad");
  const getShownTexts = () => [cell.progress.text.replace(/<[^>]*>/g, ""), cell.redpoint.active];
  expect(getShownTexts()).toEqual(["Collected: 4/5", false]);
  // The missing gloop joins while the window is open.
  addGloop(record, ids[1]);
  service.deliver();
  await game.play(0.3);
  expect(getShownTexts()).toEqual(["Collected: 5/5", true]);
  const gems = record.BagManager.get(11011001)?.Count ?? 0;
  await Promise.all([
    LineupRecommend.requestReward(team.ID),
    LineupRecommend.requestReward(team.ID),
    game.play(1),
  ]);
  expect(LineupRecommend.getRewardState(team.ID)).toBe(RewardStatus.HasRecevie);
  expect(sendRequest(player, "LineUpRecommendGetReward", { LineUpId: team.ID }).Code).toBe(
    Code.AlreadyClaimed,
  );
  expect(record.BagManager.get(11011001)?.Count).toBe(gems + 500);
});
