import { beforeEach, expect, it, vi } from "vitest";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { gamedata_vip } from "#scripts/offers/vip/gamedata_vip";
import { VipData } from "#scripts/offers/vip/vip_data";
import { COIN_ID, GEM_ID } from "#server/game/items";
import { Code } from "#server/game/request_error";
import { type GameWithSettings, openGameWithSettings } from "../settings/game_with_settings";
import { VIP_EXPERIENCE_ID } from "../support/items";

let game: GameWithSettings;
let playerId = 0;
beforeEach(async () => {
  game = await openGameWithSettings();
  // Each test has another player, whose first level isn't announced.
  game.player.PlayerUid = ++playerId;
  SystemInfo.unLockAll = true;
});

function setExperience(Count: number) {
  const item = Object.assign(new GameEntity.GameItem(), { ItemId: VIP_EXPERIENCE_ID, Count });
  game.player.BagManager.add(VIP_EXPERIENCE_ID, item);
}

const setCounter = (id: number) =>
  game.player.CycleManager.add(`1_${id}`, Object.assign(new GameEntity.CycleItem(), { CurrValue: 1 }));

it.each([
  [0, 1],
  [499, 1],
  [500, 2],
  [9_999_999, 17],
  [10_000_000, 18],
])("converts %i experience to level %i", async (exp, level) => {
  setExperience(exp);
  await game.logIn(game.player);
  expect(VipData.getCurVipLevel()).toBe(level);
});

it("has no level outside the table, and shows none for players who hide it", async () => {
  game.player.PersistDataManager.add(3001, Object.assign(new GameEntity.PersistItem(), { CurrValue: 1 }));
  await game.logIn(game.player);
  expect([0, 19].map((level) => VipData.getExpByLevel(level))).toEqual([500, 9_999_999]);
  expect(VipData.getVipIcon(0)).toBe("images/hall/shop/vip/vip1");
  expect(VipData.getVipHeadDi(12)).toBe("images/hall/shop/vip/head_vip7");
  expect(VipData.getCurShowVipLevel()).toBe(0);
  expect(VipData.get2LevelDiff(2, 1)).toEqual([
    { add: "CoinAdditionProp:10%:1", showAdd: "10%", new: false },
    { add: "FinalIncreasedDmgProp:1%:1", showAdd: "1%", new: true },
  ]);
});

it.each([
  ["even if a screen has read it before", () => game.sync()],
  ["even if it came without a connection", () => game.logIn(game.player)],
])("announces a new level once, %s", async (_, updateLevel) => {
  setExperience(9000);
  await game.logIn(game.player);
  game.takeOpenedWindows();
  const getLevelUps = () => game.takeOpenedWindows().filter(([name]) => name === "vip_level_up_window");
  setExperience(9500);
  await updateLevel();
  await game.play(0.3);
  expect(getLevelUps()).toEqual([]);
  // The counter of the claimed reward arrives together with the experience, and makes the badges read the
  // level.
  setCounter(1011);
  setExperience(26_000);
  await updateLevel();
  await game.play(0.3);
  expect(getLevelUps()).toEqual([["vip_level_up_window", { nowLevel: 3, newLevel: 5 }]]);
});

it("sends one request however often the player taps, and opens nothing after a refusal", async () => {
  await game.logIn(game.player);
  game.takeOpenedWindows();
  const getClaims = () => game.server.takeRequests().filter(({ name }) => name?.startsWith("NewVip"));
  for (let tap = 0; tap < 2; tap++) void VipData.getDailyExp();
  expect(getClaims()).toEqual([{ name: "NewVipGetExp" }]);
  await game.server.respond("NewVipGetExp", { Code: 0, CurrExp: 100, AddExp: 100 });
  expect(game.takeOpenedWindows()).toMatchObject([["vip_daily_exp_window", { AddExp: 100 }]]);
  VipData.getDailyGift();
  expect(getClaims()).toEqual([{ name: "NewVipGetDailyReward", Selects: [], SelectType: 2 }]);
  await game.server.respond("NewVipGetDailyReward", { Code: Code.AlreadyClaimed });
  expect(game.takeOpenedWindows().map(([name]) => name)).not.toContain("reward_show_window");
});

it("offers each box with a choice in turn, and requests nothing if one was canceled", async () => {
  await game.logIn(game.player);
  game.takeOpenedWindows();
  const all = Object.values(ConfigLoad.BoxConfigData.getAll());
  const [box, other] = all.filter(({ type }) => type === "optional");
  const gift = [`${other.ID}:1`, `${GEM_ID}:5`, `${box.ID}:2`];
  expect(VipData.getSelfSelectItem(gift)).toEqual([other, box]);
  const done = vi.fn();
  const respond = (index: number, sure: boolean) =>
    (game.takeOpenedWindows()[0][1] as { callback(response: object): void }).callback({
      index,
      itemId: 1,
      sure,
    });
  VipData.selectBoxReward([box, other], done);
  respond(2, true);
  respond(0, true);
  expect(done).toHaveBeenCalledExactlyOnceWith([2, 0]);
  VipData.selectBoxReward([box], done);
  respond(0, false);
  expect(done).toHaveBeenCalledOnce();
});

it("shows the best rewards first", async () => {
  await game.logIn(game.player);
  game.takeOpenedWindows();
  VipData.showReward({ [COIN_ID]: 5, [VIP_EXPERIENCE_ID]: 1 });
  expect(game.takeOpenedWindows()).toMatchObject([
    ["reward_show_window", { rewards: [{ item: VIP_EXPERIENCE_ID }, { item: COIN_ID }] }],
  ]);
});

it("offers the customer service until the player has visited it", async () => {
  await game.logIn(game.player);
  const countPopups = () => {
    game.takeOpenedWindows();
    gamedata_vip.checkPopVipWindow();
    return game.takeOpenedWindows().length;
  };
  await game.server.respond("VipFlag", { Mark: 1, Open: 1 });
  expect(countPopups()).toBe(0);
  SystemInfo.vipOpen = 1;
  expect(countPopups()).toBe(1);
  expect(gamedata_vip.isRed()).toBe(true);
  core.Storage.setItem("vip_first_red_7", 0);
  expect(countPopups()).toBe(0);
  expect(gamedata_vip.isOpen()).toBe(true);
});
