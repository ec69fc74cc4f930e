import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeScheduler } from "#scripts/client_core/time/time_scheduler";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { drawWithAd } from "#scripts/draws/draw_ad_button";
import { getPools } from "#scripts/draws/draw_item";
import { DrawMessage } from "#scripts/draws/draw_message";
import type { DrawProbInfoWindow } from "#scripts/draws/draw_prob_info_window";
import type { DrawRewardWindow } from "#scripts/draws/draw_reward_window";
import { GameDataDraw } from "#scripts/draws/gamedata_draw";
import type { Zhtw_DrawHintWindow } from "#scripts/draws/zhtw_draw_hint_window";
import { Zhtw_DrawView } from "#scripts/draws/zhtw_draw_view";
import { GameEntity } from "#scripts/entity/game_entity";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { getOrCreateStack } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import { type OpenGame, openGame } from "../support/open_game";

const TICKET_ID = 11024102;
const SWORD_ID = 11031001;
const RARE_SWORD_ID = 11031020;
const DRAW_REQUEST = { drawType: "1", drawMode: "min_draw" } as const;

let game: OpenGame;
let player: InstanceType<typeof GameEntity.GamePlayer>;
beforeEach(async () => {
  game = await openGame();
  player = new GameEntity.GamePlayer();
  player.PlayerUid = 4_300_000_001;
  await game.logIn(player);
  return () => vi.restoreAllMocks();
});

const draw = () => void DrawMessage.reqDrawCard(DRAW_REQUEST.drawType, DRAW_REQUEST.drawMode);

it.each([
  { name: "Draw_Card", answer: { Code: 0, Rewards: { 0: [11021001, 1] } } },
  { name: "Draw_Card", answer: { Code: 5 } },
  { name: "ErrorMsg", answer: { Code: 5, Err_ProtoId: 5170 } },
] as const)(
  "allows the next draw a second after the response $name $answer, even without a page",
  async ({ name, answer }) => {
    draw();
    draw();
    expect(game.server.takeRequests()).toEqual([{ name: "Draw_Card", ...DRAW_REQUEST }]);
    await game.server.respond(name, answer);
    await game.play(0.5);
    draw();
    expect(game.server.takeRequests()).toEqual([]);
    await game.play(0.6);
    draw();
    expect(game.server.takeRequests()).toHaveLength(1);
    await game.server.respond("Draw_Card", { Code: 5 });
    await game.play(1.1);
  },
);

it("allows one draw at a time, even for an ad, and shows the reward if the player has left the page", async () => {
  const btnClickEvent = vi.spyOn(ButtonEventInterface, "btnClickEvent").mockResolvedValue(undefined);
  draw();
  expect(await drawWithAd("2", "skill")).toBe(false);
  expect(btnClickEvent.mock.calls).toEqual([]);
  expect(DrawMessage.reqDrawType).toBe("1");
  game.server.takeRequests();
  await game.server.respond("Draw_Card", { Code: 0, Rewards: { 0: [11031001, 1] } });
  const window = await game.findWindow<BaseWindow>("zhtw_draw_reward_window");
  expect(window.showParam.rewards).toEqual([{ index: 0, itemId: 11031001, itemNum: 1 }]);
  await game.play(1.1);
});

it("reveals the items one by one, with a sound for each row and a pause after a rare item", async () => {
  vi.spyOn(GameDataDraw, "isRareAtCurrentLevel").mockImplementation((_pool, id) => id === RARE_SWORD_ID);
  const playEffect = vi.spyOn(AudioHelper, "playEffect");
  const rewards = Array.from({ length: 40 }, (_, index) => ({ index, itemId: SWORD_ID, itemNum: 1 }));
  rewards[10].itemId = RARE_SWORD_ID;
  const window = await game.openWindow<DrawRewardWindow>("zhtw_draw_reward_window", { rewards });
  const getCells = () => window.content.children;
  await game.waitUntil(() => getCells().length === 11);
  game.tap(window.blocker);
  await game.play(0.4);
  expect(getCells().length).toBe(11);
  expect(window.blocker.active).toBe(true);
  await game.play(3);
  expect(getCells().length).toBe(40);
  expect(window.blocker.active).toBe(false);
  expect(playEffect.mock.calls).toEqual(Array(8).fill(["sounds/research_complete"]));
  expect(getCells()[39].worldBox.y, "last cell visible").toBeGreaterThanOrEqual(window.list.node.worldBox.y);
});

it("lights the badge again when a new day brings new ads", async () => {
  SystemInfo.unLockAll = true;
  for (const id of [15, 16, 17]) {
    const watched = { ID: id, DayTimes: 3, Times: 3, LastTime: ServerTime.getServerTimeMS() };
    player.ADSManager.ADSInfos.add(id, Object.assign(new GameEntity.ADSInfo(), watched));
  }
  await game.logIn(player);
  game.clock.advance(300_000);
  GameDataDraw.updateRedDotState();
  expect(GameDataDraw.getRedDotState()).toBe(RedDotState.None);
  TimeScheduler.init();
  game.clock.advance(24 * 3_600_000);
  await game.play(2);
  expect(GameDataDraw.getRedDotState()).toBe(RedDotState.Red);
});

async function openPage() {
  SystemInfo.unLockAll = true;
  UIUtils.addView("zhtw_draw_view", game.roots.view);
  const page = await game.waitUntil(() => game.roots.view.getComponentInChildren(Zhtw_DrawView));
  await game.play(0.5);
  return page;
}

it("shows a full pool, and its better chances, to players of an older version with a higher level", async () => {
  player.DrawManager.add(1, Object.assign(new GameEntity.GameDrawCard(), { level: 14, exp: 700 }));
  await game.logIn(player);
  const [{ level, exp, bar }] = (await openPage()).progresses;
  expect(level.text).toBe("Level 14");
  expect(exp.text).toBe("Max");
  expect(bar.progress).toBe(1);
  const chances = await game.openWindow<DrawProbInfoWindow>("draw_prob_info_window", getPools()[0]);
  expect(chances.levelLabel.text).toBe("Level 14");
  expect(chances.chances[4].text).toBe("2.34%");
  expect(chances.nextButton.active).toBe(false);
});

it("counts down to the next ad by the clock, even while the phone sleeps", async () => {
  const status = { ...ButtonEventInterface.getBtnAdStatus(15), cnt: 1, maxCnt: 3, leftTime: 100_000 };
  vi.spyOn(ButtonEventInterface, "getBtnAdStatus").mockReturnValue({ ...status, freeTag: false });
  const page = await openPage();
  const { videoBtn } = page.cards[0];
  const getTimeText = () => (videoBtn.coolingFace.active ? (videoBtn.timeLabel as Label).text : "");
  expect(getTimeText()).toBe("2 min");
  game.clock.advance(60_000);
  await game.play(1);
  expect(getTimeText()).toMatch(/^(3\d|40) seconds$/);
  game.clock.advance(40_000);
  await game.play(1);
  expect(getTimeText()).toBe("");
  expect(videoBtn.normalFace.active).toBe(true);
});

it.each([
  { gems: 1600, tickets: 0, node: "max", grey: [] },
  { gems: 600, tickets: 0, node: "min", grey: ["max"] },
  { gems: 400, tickets: 0, node: "ad", grey: ["min", "max"] },
  { gems: 400, tickets: 1, node: "ad", grey: [] },
  { gems: 400, tickets: 10, node: "min", grey: [] },
  { gems: 1000, tickets: 10, node: "max", grey: [] },
])(
  "leads a player with $gems gems and $tickets tickets to the largest affordable draw",
  async ({ gems, tickets, node, grey }) => {
    getOrCreateStack(player, GEM_ID).Count = gems;
    getOrCreateStack(player, TICKET_ID).Count = tickets;
    await game.logIn(player);
    const { cards } = await openPage();
    expect(GuideTargetHandler.getTarget({ type: "draw", index: 0 })).toMatchObject({ name: node });
    const isGray = (name: string) => cards[0].node.find(name)?.getComponent<Sprite>("Sprite")?.gray;
    expect(["min", "max"].filter(isGray)).toEqual(grey);
  },
);

it("shows only the selected pool, and a badge on the tab of each pool", async () => {
  vi.spyOn(GameDataDraw, "getRedDotStateByType").mockImplementation((name) => (name === "equip" ? 2 : 1));
  const page = await openPage();
  const getActivePools = () => page.pools.map(({ active }) => active);
  const badges = page.toggles.map(({ node }) => node.find("redpoint")?.getComponent<Sprite>("Sprite"));
  const video = "images/kit/badge_video";
  const defaultBadge = "images/kit/badge_new";
  expect(badges.map((badge) => badge?.frame?.path)).toEqual([video, defaultBadge, defaultBadge]);
  expect(getActivePools()).toEqual([true, false, false]);
  game.tap(page.toggles[2].node);
  await game.play(0.5);
  expect(getActivePools()).toEqual([false, false, true]);
});

it("doesn't ask again on the same day whether gems may replace tickets, once the player has agreed", async () => {
  getOrCreateStack(player, GEM_ID).Count = 5000;
  getOrCreateStack(player, TICKET_ID).Count = 1;
  await game.logIn(player);
  const { cards } = await openPage();
  const click = async () => {
    game.server.takeRequests();
    game.tap(cards[0].node.find("min") as Node);
    await game.play(0.5);
    return game.server.takeRequests().map(({ name }) => name);
  };
  expect(await click()).toEqual([]);
  const findQuestion = () => game.findWindow<Zhtw_DrawHintWindow>("zhtw_draw_hint_window");
  const respond = async (name: "onClickCancel" | "onClickOk") => {
    const question = await findQuestion();
    game.tap(question.neverToggle.node);
    question[name]();
    await game.play(0.5);
  };
  const refuse = async () => {
    await game.server.respond("Draw_Card", { Code: 5 });
    await game.play(1.1);
  };
  await respond("onClickCancel");
  expect(await click()).toEqual(["Draw_Card"]);
  await refuse();
  game.clock.advance(24 * 3_600_000);
  expect(await click()).toEqual([]);
  await findQuestion();
});
