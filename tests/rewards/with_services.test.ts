import { beforeEach, expect, it } from "vitest";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import { DailyTaskItem } from "#scripts/commons/rewards/daily_task_item";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { DailyHandbookWindow } from "#scripts/rewards/daily_handbook_window";
import type { IdleExtraRewardWindow } from "#scripts/rewards/idle_extra_reward_window";
import type { IdleRewardWindow } from "#scripts/rewards/idle_reward_window";
import type { RankListWindow } from "#scripts/rewards/rank_list_window";
import { COIN_ID, GEM_ID } from "#server/game/items";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";
import { findNodeAt } from "../support/screen_contents";

let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
}, 60_000);

/**
 * Enters the hall twice, an hour apart, with a restart of the server in between. Returns the second visit's
 * scene and players.
 */
async function logInAgain() {
  const services = startServices();
  services.signIn();
  await enterHall(game);
  services.service.close();
  game.clock.advance(TIME_ONE_HOUR_MSEC);
  const laterServices = startServices(services.folder);
  laterServices.signIn();
  // Disable the tutorial and unlock all features, so that only the player's taps open windows here.
  Object.assign(SystemInfo, { guideOpen: 0, unLockAll: true });
  const scene = await enterHall(game);
  await game.play(1);
  return { scene, players: laterServices.players };
}

it("gives rewards for an hour away, an ad and a task, and keeps them", { timeout: 60_000 }, async () => {
  const { scene, players } = await logInAgain();
  const countCoins = () => GameDataPlayer.getItemCount(COIN_ID);
  const before = countCoins();
  game.tap(findNodeAt(scene, "main.hall_main_view.top.:wid.idle_reward.inner:but"));
  const idle = await game.findWindow<IdleRewardWindow>("idle_reward_window");
  expect(idle.time.text).toMatch(/^AFK for 6\d minutes$/);
  const collected = countCoins();
  expect(collected - before).toBeGreaterThan(60 * 10);

  idle.onClickClose();
  const extra = await game.findWindow<IdleExtraRewardWindow>("idle_extra_reward_window");
  void extra.onClickExtra();
  const rewardWindow = await game.findWindow("reward_show_window");
  expect(countCoins()).toBeGreaterThan(collected);
  (rewardWindow as IdleRewardWindow).close();

  const daily = await game.openWindow<DailyHandbookWindow>("daily_handbook_window");
  const task = await game.waitUntil(() => daily.node.getComponentInChildren(DailyTaskItem));
  await game.waitUntil(() => task.getRewardBtn.interactable);
  const gems = GameDataPlayer.getItemCount(GEM_ID);
  void task.onClickGetReward();
  await game.play(0.3);
  expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(gems + 100);
  expect(players.get(1001)?.record.BagManager.get(GEM_ID)?.Count).toBe(gems + 100);
});

it("ranks the server's players among its inhabitants", { timeout: 60_000 }, async () => {
  const services = startServices();
  for (const id of [1001, 1002, 1003]) services.signIn(id);
  const furthest = 220301011;
  const stages = [220101021, furthest, 220101041];
  for (const [index, MaxProgress] of stages.entries()) {
    const player = services.players.get(1001 + index);
    Object.assign(player?.record ?? {}, { MaxProgress });
  }
  SystemInfo.unLockAll = true;
  await enterHall(game);
  GameDataRankList.showWindow();
  const window = await game.findWindow<RankListWindow>("rank_list_window");
  expect(window.topPlayers[0].progress.text).toBe("1-1");
  expect(window.topPlayers.every(({ progress }) => progress.text)).toBe(true);
  expect(Number(window.ownRow.rank.text)).toBeGreaterThan(100);
  expect(window.ownRow.selfBg.active).toBe(true);
});
