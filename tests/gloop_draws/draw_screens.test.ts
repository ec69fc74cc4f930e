import { beforeEach, expect, it, vi } from "vitest";
import { clock as device } from "#engine/clock";
import { touches } from "#engine/touch";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { arrangeCards, type RoleReceiveWIndow } from "#scripts/commons/draws/role_receive_window";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { DrawRoleForeverView } from "#scripts/gloop_draws/draw_role_forever_view";
import { DrawRoleMain } from "#scripts/gloop_draws/draw_role_main";
import type { DrawRoleMainWindow } from "#scripts/gloop_draws/draw_role_main_window";
import draw from "#scripts/gloop_draws/gamedata_draw_role_forever";
import "#scripts/gloop_draws/main";
import { openWindow } from "#scripts/global/windows/open_window";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import { GEM_ID } from "#server/game/items";
import { Code } from "#server/game/request_error";
import { HERO_TICKET_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";

const GLOOP_ID = 11061001;
const HIGH_QUALITY_GLOOP_ID = 11061002;

let game: OpenGame;
let player: InstanceType<typeof GameEntity.GamePlayer>;
beforeEach(async () => {
  game = await openGame();
  player = new GameEntity.GamePlayer();
  player.PlayerUid = 4_300_000_001;
  player.MaxProgress = 220500000;
  return () => vi.restoreAllMocks();
});

async function logInAndOpenPage() {
  await game.logIn(player);
  return openPage();
}

async function openPage() {
  DrawRoleMain.tryOpenWindow();
  const drawsWindow = await game.findWindow<DrawRoleMainWindow>("draw_role_main_window");
  const page = await game.waitUntil(() => drawsWindow.node.getComponentsInChildren(DrawRoleForeverView)[0]);
  await game.play(0.5);
  const press = async (path: string) => {
    const node = page.node.find(path);
    if (!node) throw new Error(path);
    game.tap(node);
    await game.play(0.4);
  };
  return { hub: drawsWindow, page, press };
}

it("presents the gloops, then all rewards, and offers another draw", async () => {
  const { hub: drawsWindow, page, press } = await logInAndOpenPage();
  expect(drawsWindow.tabs.node.children.map(({ active }) => active)).toEqual([true, true, true]);
  expect(page.isFree).toBe(true);
  expect(page.oneCostLabel.text).toBe("Free");
  expect(DrawRoleMain.isRed()).toBe(1);

  await press("sheet.one:but");
  await press("sheet.one:but");
  expect(game.server.takeRequests()).toEqual([{ name: "RoleDraw", DrawCount: 1 }]);
  player.RoleDrawManager.NextFreeTime = ServerTime.getServerTime() + TIME_ONE_DAY_SEC;
  await game.server.respond("SynData", { Buff: takeDelta(player) });
  const Rewards = [
    [GLOOP_ID, 1],
    [GEM_ID, 200],
    [HIGH_QUALITY_GLOOP_ID, 1],
  ] as const;
  await game.server.respond("RoleDraw", { Code: 0, Rewards });
  expect(page.isFree).toBe(false);
  expect(draw.isRed()).toBe(0);
  const received = await game.findWindow<RoleReceiveWIndow>("role_receive_window");
  await game.waitUntil(() => received.content.children.length === 1);
  expect(received.ok.active).toBe(false);
  await game.play(0.5);
  expect(received.content.children.map(({ x, y }) => [x, y])).toEqual([
    [-120, 0],
    [120, 0],
  ]);
  game.tap(received.ok);
  const rewardWindow = await game.findWindow<RewardShowWindow>("reward_show_window");
  await game.play(1);

  const showObtainWay = vi.spyOn(GF, "showObtainWay").mockImplementation(() => {});
  game.tap(rewardWindow.again);
  await game.play(0.5);
  expect(showObtainWay).toHaveBeenCalledWith(HERO_TICKET_ID);
  expect(game.server.takeRequests()).toEqual([]);
});

it.each(["before the response", "long before the response", "during the animation"])(
  "shows the reward of a draw to a player who has left the page %s",
  async (moment) => {
    const { hub: drawsWindow, press } = await logInAndOpenPage();
    await press("sheet.one:but");
    const leave = async () => {
      drawsWindow.close();
      await game.waitUntil(() => !drawsWindow.isValid || !drawsWindow.isShow);
    };
    if (moment !== "during the animation") await leave();
    if (moment === "long before the response") {
      // Respond to heartbeats, because the game closes a silent connection after about 12 seconds.
      for (let heartbeats = 0; heartbeats < 2; heartbeats++) {
        await game.play(6);
        await game.server.respond("HeartBeat", { ServerTs: device.now() });
      }
    }
    await game.server.respond("RoleDraw", { Code: 0, Rewards: [[HIGH_QUALITY_GLOOP_ID, 1]] });
    await leave();
    const received = await game.findWindow<RoleReceiveWIndow>("role_receive_window");
    game.tap(await game.waitUntil(() => (received.ok.active ? received.ok : undefined)));
    (await game.findWindow<RewardShowWindow>("reward_show_window")).close();
    await game.play(0.5);
  },
);

it("draws once if the player leaves the page and returns before the response", async () => {
  const { hub: drawsWindow, press } = await logInAndOpenPage();
  await press("sheet.one:but");
  drawsWindow.close();
  await game.waitUntil(() => !drawsWindow.isValid || !drawsWindow.isShow);
  const again = await openPage();
  await again.press("sheet.one:but");
  expect(game.server.takeRequests("RoleDraw")).toHaveLength(1);
  await game.server.respond("RoleDraw", { Code: Code.Locked });
  await again.press("sheet.one:but");
  expect(game.server.takeRequests("RoleDraw")).toHaveLength(1);
});

it("lets the player try again after a failed draw", async () => {
  const { press } = await logInAndOpenPage();
  await press("sheet.one:but");
  await game.server.respond("RoleDraw", { Code: Code.Locked });
  expect(game.server.takeRequests()).toHaveLength(1);
  await press("sheet.one:but");
  expect(game.server.takeRequests()).toHaveLength(1);
});

it("shows ten gloops one after the other, however often the player taps", async () => {
  await game.logIn(player);
  const callback = vi.fn();
  const rewards = Array.from({ length: 10 }, () => ({ item: HIGH_QUALITY_GLOOP_ID }));
  const window = await game.openWindow<RoleReceiveWIndow>("role_receive_window", { rewards, callback });
  await game.waitUntil(() => window.content.children.length > 0);
  game.tap(window.light);
  await game.play(0.5);
  expect(window.content.children.length).toBe(2);
  expect(window.ok.active).toBe(false);
  await game.play(3.2);
  expect(window.content.children.length).toBe(10);
  expect(window.ok.active).toBe(true);
  for (const { y, height, scaleY } of window.content.children)
    expect(Math.abs(y) + (height * scaleY) / 2).toBeLessThan(window.content.height / 2);
  game.tap(window.ok);
  await game.play(0.5);
  expect(callback).toHaveBeenCalledOnce();
});

it("doesn't pay for another draw if the player keeps tapping after the last one", async () => {
  await game.logIn(player);
  const again = vi.fn();
  const rewards = Array.from({ length: 20 }, () => ({ item: HIGH_QUALITY_GLOOP_ID, count: 1 }));
  const custom = { title: "", itemId: HERO_TICKET_ID, needNum: 10, callback: again };
  const window = await game.openWindow<RoleReceiveWIndow>("role_receive_window", {
    rewards: rewards.slice(0, 1),
    callback: () => openWindow("reward_show_window", { rewards, custom }),
  });
  const { x, y, width, height } = (await game.waitUntil(() => (window.ok.active ? window.ok : undefined)))
    .worldBox;
  const tap = () => {
    touches.start(1, x + width / 2, y + height / 2);
    touches.end(1, x + width / 2, y + height / 2);
  };
  tap();
  const rewardWindow = await game.findWindow<RewardShowWindow>("reward_show_window");
  tap();
  await game.play(1);
  expect(rewardWindow.isShow).toBe(true);
  expect(again.mock.calls).toEqual([]);
  tap();
  expect(again).toHaveBeenCalledOnce();
});

it("shows up to four gloops at full size", () => {
  expect(arrangeCards(3)).toEqual({
    scale: 1,
    places: [
      { x: -120, y: 135 },
      { x: 120, y: 135 },
      { x: 0, y: -135 },
    ],
  });
  expect(arrangeCards(1).places).toEqual([{ x: 0, y: 0 }]);
});

it("lights the badge as soon as the next free draw is available", async () => {
  player.RoleDrawManager.NextFreeTime = ServerTime.getServerTime() + 3;
  await game.logIn(player);
  expect(draw.isRed()).toBe(0);
  await game.play(3.5);
  expect(draw.isRed()).toBe(1);
});
