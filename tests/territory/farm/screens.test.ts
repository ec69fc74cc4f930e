import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
  TIME_ONE_SEC,
} from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { FarmLog } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import type { Crop, CropLog } from "#scripts/territory/farm/farm_events";
import { GameDataFarm } from "#scripts/territory/farm/gamedata_farm";
import { TerritoryFarmCropsDetailsItem } from "#scripts/territory/farm/territory_farm_crops_details_item";
import type { TerritoryFarmCropsDetailsWindow } from "#scripts/territory/farm/territory_farm_crops_details_window";
import type { TerritoryFarmEventShareWindow } from "#scripts/territory/farm/territory_farm_event_share_window";
import type { TerritoryFarmLogItemContent } from "#scripts/territory/farm/territory_farm_log_item_content";
import type { TerritoryFarmSection } from "#scripts/territory/farm/territory_farm_section";
import type { TerritoryFarmSeedBagWindow } from "#scripts/territory/farm/territory_farm_seed_bag_window";
import type { TerritoryFarmSeedTip } from "#scripts/territory/farm/territory_farm_seed_tip";
import type { TerritoryFarmShareWindow } from "#scripts/territory/farm/territory_farm_share_window";
import type { TerritoryFarmShopWindow } from "#scripts/territory/farm/territory_farm_shop_window";
import type { TerritoryFarmSuccessWindow } from "#scripts/territory/farm/territory_farm_success_window";
import type { TerritoryFarmWheelWindow } from "#scripts/territory/farm/territory_farm_wheel_window";
import type { TerritoryLineupWindow } from "#scripts/territory/territory_lineup_window";
import { getOrCreateStack } from "#server/game/bag";
import { loadFarm, saveFarm } from "#server/game/farm/farm_land";
import { toPerson } from "#server/game/inhabitants/player_directory";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { sendRequest } from "../../server/game/new_player";
import { expireShop } from "../../support/expire_shop";
import { CARROT_SEED_ID } from "../../support/items";
import { type OpenGame, openGame } from "../../support/open_game";
import { playUnlockedGame, resetGame } from "../../support/real_services";
import { findNodeAt, getTextAt } from "../../support/screen_contents";

const TOMATO_SEED_ID = 11210002;
const EGG_ID = 11210101;
const HARVEST_COIN_ID = 11022037;
const CARROT_ID = 11220001;
const TOMATO_ID = 11220002;

let game: OpenGame;
let play: Awaited<ReturnType<typeof playUnlockedGame>>;
let farm: TerritoryFarmSection;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  const { record } = play.player;
  record.UgcManager.serverOpenTime -= 30 * TIME_ONE_DAY_MSEC;
  // Let the player win the main line's fights, because a defeat shows a message and advice at any time.
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 3000;
  for (const item of [CARROT_SEED_ID, TOMATO_SEED_ID, EGG_ID, GEM_ID, HARVEST_COIN_ID])
    getOrCreateStack(record, item).Count = 9000;
  settle(play.player);
  GF.addView("territory_main_window", play.hall.mainView?.node as Node, undefined, (node) => {
    const land = node.getComponent("territory_main_window") as unknown as { initTerritoryMain(): void };
    land.initTerritoryMain();
    farm = node.getComponent("territory_farm_section") as unknown as TerritoryFarmSection;
  });
  await game.waitUntil(() => farm?.plotHolders[0].children[0]);
  // Wait until the offers for this stage have opened. `resetGame` closes them before each test.
  await game.play(3);
}, 60_000);

beforeEach(async () => {
  await resetGame(game);
  // Remove all crops and animals.
  const { player, services } = play;
  const land = loadFarm(services.players, toPerson(player));
  for (const uid of land.Crops.keys()) land.Crops.remove(uid);
  saveFarm(services.players, land);
  Notifier.trigger(GameEventType.TERRITORY_INFO_NEED_UPDATE);
  await game.play(0.5);
});

const tap = (from: { node: Node }, path: string) => game.tapAndWait(findNodeAt(from, path));
const PLOT_PATH = "farm_plant.plant1.territory_farm_crops_land_item.root";
/** Returns the given parts of the first plot that are visible. */
const getVisibleParts = (...names: string[]) =>
  names.filter((name) => findNodeAt(farm, `${PLOT_PATH}.${name}`).active);
const getPrompts = () =>
  findNodeAt(farm, `${PLOT_PATH}.territory_farm_crops_land_tip.bubble`)
    .children.filter(({ active }) => active)
    .map(({ name }) => name);
const findDetails = () =>
  game.findWindow<TerritoryFarmCropsDetailsWindow>("territory_farm_crops_details_window");

/** Creates a crop as the server would send it, planted this many seconds ago. */
function createCrop(seconds: number, overrides: { event?: object; theft?: object } = {}): Crop {
  const crop = new GameEntity.GameDomainCrop();
  const now = clock.now();
  Object.assign(crop, {
    CropUid: 5,
    CropSeedId: TOMATO_SEED_ID,
    CropId: TOMATO_ID,
    PlatTime: now - seconds * TIME_ONE_SEC,
  });
  if (overrides.event)
    crop.CropEvents.add(3, Object.assign(new GameEntity.CropEvent(), { EventId: 3 }, overrides.event));
  Object.assign(crop.BeStealCropInfo, overrides.theft);
  return crop;
}

it("a seed becomes a crop, which can be watered and harvested", async () => {
  expect(getPrompts()).toEqual(["plant"]);
  expect(getVisibleParts("wet", "crop")).toEqual([]);
  await tap(farm, `${PLOT_PATH}.soil`);
  const bag = await game.findWindow<TerritoryFarmSeedBagWindow>("territory_farm_seed_bag_window");
  const planting = vi.spyOn(GameDataFarm, "planting");
  await tap(bag, "windowNode.btn_grow");
  expect(planting).not.toHaveBeenCalled();
  const seeds = "windowNode.bottom_content.common_table_view.view.content.territory_farm_seed_cell.content";
  await tap(bag, `${seeds}.territory_farm_seed_item`);
  game.tap(findNodeAt(bag, "windowNode.btn_grow"));
  await tap(bag, "windowNode.btn_grow");
  expect(planting.mock.calls).toEqual([[CARROT_SEED_ID, 0]]);
  expect(bag.isValid && GameDataFarm.seedItem).toBe(false);
  expect(getVisibleParts("dan", "crop")).toEqual(["dan"]);
  expect(findNodeAt(farm, "farm_plant.clocks.clock").active).toBe(true);
  await game.play(3);
  expect(getVisibleParts("dan", "crop", "wet")).toEqual(["crop", "wet"]);

  game.clock.advance(7 * TIME_ONE_MIN_MSEC);
  await game.play(1.2);
  expect(getPrompts()).toEqual(["water"]);
  expect(getVisibleParts("wet")).toEqual([]);
  await tap(farm, `${PLOT_PATH}.soil`);
  await tap(await findDetails(), "windowNode.bottom.pest_and_water_btn");
  expect(getPrompts()).toEqual([]);
  expect(findNodeAt(farm, "farm_plant.farmer1:ske").active).toBe(true);
  const errand = "state_layout.farm_view.cell1.farm_state";
  expect(getTextAt(farm, `${errand}.name:lab`)).toBe("Watering");

  game.clock.advance(13 * TIME_ONE_MIN_MSEC);
  // The player's help on their own farm is rewarded, too.
  const thanks = await game.findWindow<TerritoryFarmSuccessWindow>("territory_farm_success_window");
  expect(thanks.title.text).toBe("Thanks for your help!");
  await tap(thanks, "windowNode.btn_ok");
  expect(getPrompts()).toEqual(["harvest"]);
  expect(findNodeAt(farm, errand).active).toBe(false);
  await tap(farm, `${PLOT_PATH}.soil`);
  await tap(await findDetails(), "windowNode.bottom.get_turn");
  expect(getVisibleParts("crop")).toEqual([]);
  expect(getPrompts()).toEqual(["plant"]);
  await game.findWindow("reward_show_window");
});

/** Opens a crop's details, and returns the window with the names of its visible elements. */
async function openCrop(crop: Crop, isOther: boolean, logList: CropLog[] = []) {
  const targetInfo = Object.assign(new GameEntity.GameDomainMember(), {
    PlayerUid: isOther ? 12 : play.player.id,
  });
  const window = await game.openWindow<TerritoryFarmCropsDetailsWindow>(
    "territory_farm_crops_details_window",
    {
      logList,
      cropInfo: crop,
      isOther,
      targetInfo,
      landPos: 0,
    },
  );
  const shownButtons = { growth: window.growth, help: window.helpButton, share: window.shareButton };
  const otherButtons = {
    helper: window.helpMark,
    thief: window.stealMark,
    steal: window.stealButton,
    reap: window.reapButton,
  };
  const names = Object.entries({ ...shownButtons, ...otherButtons }).filter(([, node]) => node.active);
  return { window, visibleElements: names.map(([name]) => name).join(" ") };
}

const THIRSTY = { StartTime: 0, State: 0 };
/** Creates a theft that began this many seconds ago, by the client's estimate of the server's time. */
const createTheft = (seconds: number, StealPlayerId = 13) => ({
  StealState: 1,
  StealPlayerId,
  StealPlayerCount: 0,
  StealStartTime: ServerTime.getServerTimeMS() - seconds * TIME_ONE_SEC,
});

it("a crop's details show the available actions", async () => {
  const now = clock.now();
  const thirsty = { event: { ...THIRSTY, StartTime: now - TIME_ONE_MIN_MSEC } };
  const helped = { event: { State: 1, OperateTime: now - 10 * TIME_ONE_SEC, OperatePlayerId: 12 } };
  const cases: [crop: Crop, isOther: boolean, sees: string][] = [
    [createCrop(1000), false, "growth"],
    [createCrop(1200, thirsty), false, "growth help share"],
    [createCrop(1200, thirsty), true, "growth help"],
    [createCrop(1200, helped), true, "growth helper"],
    [createCrop(3600), false, "reap"],
    [createCrop(3600), true, "steal"],
    [createCrop(3700, { theft: createTheft(40) }), false, "thief reap"],
    [createCrop(3700, { theft: createTheft(40) }), true, "thief reap"],
    [createCrop(3700, { theft: createTheft(40, play.player.id) }), true, "thief"],
    [createCrop(3700, { theft: createTheft(61) }), true, "steal"],
  ];
  for (const [crop, isOther, visibleElements] of cases) {
    expect((await openCrop(crop, isOther)).visibleElements).toBe(visibleElements);
    closeAllWindows();
  }
});

it("a ripe crop shows its owner what pests and thieves have left", async () => {
  const eaten = { event: { EventId: 4 }, theft: { StealCount: 1 } };
  const getOutputs = async (seconds: number, isOther: boolean) => {
    const { window } = await openCrop(createCrop(seconds, eaten), isOther);
    const shown = window.outputs.children.filter(({ active }) => active);
    return shown.map((node) => getTextAt({ node }, "num"));
  };
  expect(await getOutputs(1000, false)).toEqual(["x6", "x15"]);
  closeAllWindows();
  expect(await getOutputs(3700, false)).toEqual(["x4", "x15"]);
  closeAllWindows();
  expect(await getOutputs(3700, true)).toEqual(["x6", "x15"]);
});

it("a thief who has run out of time doesn't keep others from stealing", async () => {
  const { window } = await openCrop(createCrop(3700, { theft: createTheft(61) }), true);
  await tap(window, "windowNode.bottom.steal");
  const lineup = await game.findWindow<TerritoryLineupWindow>("territory_lineup_window");
  expect(lineup.cost.active, "stealing is free").toBe(false);
});

it("a player who can't steal is told why", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue();
  const { StealCrop } = GameDataFarm.selfFarmInfo ?? new GameEntity.GameDomainFarm();
  const cases: [own: object, theft: object, tip: string][] = [
    [{ StealState: 1 }, {}, "i18n_13519"],
    [{ StealCount: 60 }, {}, "i18n_13521"],
    [{}, { StealCount: 2 }, "i18n_13520"],
  ];
  for (const [ownState, theft, tip] of cases) {
    Object.assign(StealCrop, { StealState: 0, StealCount: 0 }, ownState);
    const { window } = await openCrop(createCrop(3700, { theft }), true);
    await tap(window, "windowNode.bottom.steal");
    expect(tips).toHaveBeenLastCalledWith(tip);
    closeAllWindows();
  }
  Object.assign(StealCrop, { StealState: 0, StealCount: 0 });
});

it("a thief leaves when the theft ends, and a farmer when the work is done", async () => {
  const farmData = farm as unknown as {
    land: { Self: unknown };
    initFarmLand(land: object, isOther: boolean): void;
  };
  const show = (crop: Crop) => {
    const snapshot = new GameEntity.GameDomainFarm();
    snapshot.Crops.add(crop.CropUid, crop);
    farmData.initFarmLand({ ...farmData.land, FarmData: snapshot.MsgWriteAll() }, false);
  };
  const thief = findNodeAt(farm, "farm_plant.thief_1");
  const start = thief.y;
  show(createCrop(3700, { theft: createTheft(30) }));
  expect(thief.active).toBe(true);
  expect(start - thief.y).toBeCloseTo(175, 0);
  await game.play(6);
  expect(start - thief.y).toBeCloseTo(210, 0);
  show(createCrop(3700, { theft: createTheft(61) }));
  expect(thief.active).toBe(false);

  const farmer = findNodeAt(farm, "farm_plant.farmer1:ske");
  const showFarmer = (seconds: number) => {
    const OperateTime = clock.now() - (60 - seconds) * TIME_ONE_SEC;
    show(createCrop(1200, { event: { State: 1, OperateTime } }));
  };
  showFarmer(2);
  await game.play(1);
  showFarmer(4);
  await game.play(2);
  expect(farmer.active).toBe(true);
  await game.play(2.2);
  expect(farmer.active).toBe(false);
  farmData.initFarmLand(farmData.land, false);
});

it("thefts and help are rewarded one by one, each once", async () => {
  const requests: string[] = [];
  vi.spyOn(GameDataFarm, "checkCanReward").mockImplementation(() => void requests.push("served"));
  const { FarmSteal, FarmEventTake } = DomainDataUpdateType;
  Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE, [FarmEventTake, FarmSteal]);
  Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE, [FarmSteal]);
  expect(GameDataFarm.rewardQueue).toEqual([
    GameDataFarm.requestStealRewards,
    GameDataFarm.requestHelpRewards,
  ]);
  GameDataFarm.rewardQueue.length = requests.length = 0;
  const param = { Rewards: { [TOMATO_ID]: 1 }, isHelp: false };
  await game.openWindow("territory_farm_success_window", param);
  closeAllWindows();
  expect(requests).toEqual(["served"]);
});

it("a crop's log names players for their actions, but none for natural events", async () => {
  const events = [
    { LogType: FarmLog.Ripe },
    { LogType: FarmLog.Neglected, EventId: 4 },
    { LogType: FarmLog.NeedsCare, EventId: 4 },
    { LogType: FarmLog.CaredByOther, EventId: 3 },
  ];
  const logList = events.map((event) =>
    Object.assign(new GameEntity.CropLog(), { OperatePlayerNick: "Ben", OperateTime: clock.now() }, event),
  );
  const { window } = await openCrop(createCrop(3600), false, logList);
  const shownCells = window.list.node
    .getComponentsInChildren(TerritoryFarmCropsDetailsItem)
    .map(({ whatLabel, whoLabel }) => [whatLabel.text, whoLabel.node.active]);
  expect(shownCells).toEqual([
    ["Ripe", false],
    ["Nibbled by pests", false],
    ["Pests have come", false],
    ["Watering", true],
  ]);
});

async function openWheel() {
  const soil = "farm.territory_farm_land_item.land.soil";
  if (!farm.landHolder.find("territory_farm_land_item.land.crop")?.active) {
    GameDataFarm.planting(EGG_ID, 100);
    await game.play(4);
  }
  await tap(farm, soil);
  return game.findWindow<TerritoryFarmWheelWindow>("territory_farm_wheel_window");
}

it("the wheel stops at the server's result, and the animal grows", async () => {
  core.Storage.setItem("LOCAL_TERRITORY_FARM_ANI", 0);
  const window = await openWheel();
  game.tap(findNodeAt(window.markers.children[0], "btn"));
  const tip = await game.findWindow<TerritoryFarmSeedTip>("territory_farm_seed_tip");
  expect(tip.nameLabel.text).toBe("Pickaxe");
  tip.close();
  await game.play(0.3);
  const watering = vi.spyOn(GameDataFarm, "watering");
  game.tap(window.spinButton);
  await tap(window, "windowNode.bg-005");
  expect(watering).toHaveBeenCalledTimes(1);
  await game.play(2);
  const sector = GameDataFarm.WheelObj;
  expect((window.wheel.disc.angle + (sector?.startAngle ?? 1)) % 360).toBeCloseTo(0);
  expect(window.wheel.highlights.findIndex(({ active }) => active)).toBe(sector?.idx);
  expect(window.countLabel.text).toBe("Spins Left：15/15");
  const rewards = await game.findWindow("territory_farm_reward_show_window");
  (rewards as unknown as { close(): void }).close();
  expect(window.countLabel.text).toBe("Spins Left：14/15");
  expect(window.expLabel.text).toBe(`${sector?.point}`);
  // The window stays open during the daily reset.
  game.clock.shiftWallClock(TIME_ONE_DAY_MSEC);
  await game.play(1.2);
  expect(window.countLabel.text).toBe("Spins Left：15/15");

  // First, the result is a sector that this wheel doesn't have. Then, there is no response at all.
  vi.spyOn(GameDataFarm, "getEndAngle").mockReturnValue(undefined);
  await tap(window, "windowNode.bg-005");
  await game.findWindow("territory_farm_reward_show_window");
  ViewFactory.closeWindow("territory_farm_reward_show_window");
  watering.mockResolvedValue(undefined);
  await tap(window, "windowNode.bg-005");
  await tap(window, "windowNode.bg-005");
  expect(watering).toHaveBeenCalledTimes(4);
});

it("gifts that other players win for an animal stay on the screen while they fly to its owner", async () => {
  const window = await openWheel();
  // The owner's figure is at the end of the bar, in the same place as the last gift.
  window.progress.progress = 1;
  await game.play(0.1);
  const outside: number[] = [];
  for (const [i] of window.markers.children.entries()) {
    Notifier.trigger(GameEventType.FARM_WATERING_REWARD, { item: GEM_ID, stage: i + 2 });
    const gift = window.flight.gifts[i].node;
    expect(gift.active).toBe(true);
    for (; gift.active; await game.play(0.1)) {
      const { x, width } = gift.worldBox;
      if (x < -360 || x + width > 360) outside.push(x);
    }
  }
  expect(outside).toEqual([]);
});

it("the last level shows its experience like any other", async () => {
  getOrCreateStack(play.player.record, 11022036).Count = 20_127;
  play.services.service.deliver();
  await game.play(0.3);
  expect(farm.levelLabel.text).toBe("6");
  expect(farm.experienceLabel.text).toBe("4015/999999");
  expect(farm.levelBar.progress).toEqual(4015 / 999_999);
});

it("a spin whose response was lost is shown after the login", async () => {
  const window = await openWheel();
  const experienceBefore = Number(window.expLabel.text);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  await tap(window, "windowNode.bg-005");
  play.services.disconnect();
  vi.restoreAllMocks();
  await game.play(1.5);
  play.services.reconnect();
  await game.waitUntil(() => Number(window.expLabel.text) > experienceBefore);
  // The message about the lost response stays until the player has closed it.
  await tap(await game.findWindow<BaseWindow>("msg_box_window"), "window.sure:but");
});

it.each([0, 0.5])("shows the reward even if the wheel was closed %f s after the tap", async (seconds) => {
  const window = await openWheel();
  game.tap(window.spinButton);
  if (seconds) await game.play(seconds);
  window.close();
  await game.findWindow("territory_farm_reward_show_window");
  await game.play(3);
  expect(ViewFactory.findView("territory_farm_reward_show_window")).toHaveLength(1);
});

it("an animal grows in its owner's open window when others spin its wheel", async () => {
  const { player, services } = play;
  const friend = createPlayer(services.players, 78);
  friend.record.MaxProgress = player.record.MaxProgress;
  getOrCreateStack(friend.record, GEM_ID).Count = 9000;
  (await openWheel()).close();
  const farm = loadFarm(services.players, toPerson(player));
  const animal = farm.Crops.values().find(({ PlotId }) => PlotId === 100) as Crop;
  const [stage] = GameDataFarm.getWheelRewards(animal.CropId);
  animal.Exp = stage.cfg.experience - 1;
  saveFarm(services.players, farm);
  const window = await openWheel();
  const isLocked = () => findNodeAt(window.markers.children[0], "lock").active;
  expect(isLocked()).toBe(true);
  const crop = { TargetUid: player.id, TargetCropUid: animal.CropUid };
  await play.change(() => sendRequest(friend, "DomainFarmCropWatering", crop));
  expect(Number(window.expLabel.text)).toBeGreaterThan(animal.Exp);
  expect(isLocked()).toBe(false);
});

it("the wheel closes at the next tap if its animal no longer exists", async () => {
  const window = await openWheel();
  const { players } = play.services;
  const farm = loadFarm(players, toPerson(play.player));
  for (const uid of farm.Crops.keys()) farm.Crops.remove(uid);
  saveFarm(players, farm);
  game.tap(window.spinButton);
  await game.waitUntil(() => !window.isShow);
});

it("the shop sells seeds and buys crops", async () => {
  const { record } = play.player;
  getOrCreateStack(record, CARROT_ID).Count = 3;
  getOrCreateStack(record, TOMATO_ID).Count = 0;
  record.ShopMgr.remove(5);
  settle(play.player);
  const shop = await game.openWindow<TerritoryFarmShopWindow>("territory_farm_shop_window");
  await game.play(0.5);
  const shopPath = "windowNode.list.view.content.territory_farm_shop_cell.content";
  expect(findNodeAt(shop, shopPath).children.length).toBe(3);
  expect(shop.timer.active).toBe(true);
  const coins = Number(shop.coinLabel.text);
  await tap(shop, `${shopPath}.territory_farm_shop_item.buy`);
  await tap(await game.findWindow<BaseWindow>("common_exchange_window"), "window.sure:but");
  await game.findWindow("reward_show_window");
  ViewFactory.closeWindow("reward_show_window");
  expect(Number(shop.coinLabel.text)).toBeLessThan(coins);
  expect(getTextAt(shop, `${shopPath}.territory_farm_shop_item.limit:lab`)).toBe("Limit 19/20");

  // The player buys one more on another device while this one is asleep.
  play.services.disconnect();
  for (const stock of record.ShopMgr.get(5)?.CircleStats.values() ?? [])
    if (stock.CircleBuyCount) stock.CircleBuyCount++;
  play.services.signIn(play.player.id);
  await game.play(2);
  expect(getTextAt(shop, `${shopPath}.territory_farm_shop_item.limit:lab`)).toBe("Limit 18/20");

  expireShop(play.player, 5);
  await tap(shop, `${shopPath}.territory_farm_shop_item.buy`);
  await tap(await game.findWindow<BaseWindow>("common_exchange_window"), "window.sure:but");
  await game.play(0.5);
  expect(getTextAt(shop, `${shopPath}.territory_farm_shop_item.limit:lab`), "the new limit").toBe(
    "Limit 20/20",
  );

  await tap(shop, "windowNode.toggleGroup.Toggle2");
  const sold =
    "windowNode.list_sell.view.content.territory_farm_shop_sell_cell.content.territory_farm_shop_sell_item";
  const before = Number(shop.coinLabel.text);
  await tap(shop, `${sold}.sell`);
  const count = await game.findWindow<BaseWindow>("common_exchange_window");
  await tap(count, "window.max:but");
  await tap(count, "window.sure:but");
  await game.findWindow("reward_show_window");
  expect(Number(shop.coinLabel.text) - before).toBe(3);
  expect(shop.nothingToSell.active).toBe(true);
});

it("the shop counts quick taps on its confirmation as one", async () => {
  const shop = await game.openWindow<TerritoryFarmShopWindow>("territory_farm_shop_window");
  await game.play(0.5);
  const buy = "windowNode.list.view.content.territory_farm_shop_cell.content.territory_farm_shop_item.buy";
  const coins = Number(shop.coinLabel.text);
  const price = Number(getTextAt(shop, `${buy}.face.price.count:lab`));
  await tap(shop, buy);
  const { worldBox } = findNodeAt(
    await game.findWindow<BaseWindow>("common_exchange_window"),
    "window.sure:but",
  );
  const x = worldBox.x + worldBox.width / 2;
  const y = worldBox.y + worldBox.height / 2;
  await game.play(0.2);
  for (let i = 0; i < 4; i++) {
    touches.start(1, x, y);
    touches.end(1, x, y);
    await game.play(0.15);
  }
  const questions = ViewFactory.findView("common_exchange_window").length;
  expect(Number(shop.coinLabel.text)).toEqual(coins - price);
  expect(questions).toBe(0);
});

it("the shop requests its items again if the restock is late, but not immediately", async () => {
  const shop = await game.openWindow<TerritoryFarmShopWindow>("territory_farm_shop_window");
  const askForGoods = vi.spyOn(shop as unknown as { askForGoods(): void }, "askForGoods").mockReturnValue();
  const pastRefresh = { nextRefresh: clock.now() - TIME_ONE_SEC };
  await game.play(0.5);
  Object.assign(shop, pastRefresh);
  await game.play(1.2);
  expect(askForGoods).toHaveBeenCalledTimes(1);
  Object.assign(shop, pastRefresh);
  await game.play(4);
  expect(askForGoods).toHaveBeenCalledTimes(1);
  await game.play(3);
  expect(askForGoods).toHaveBeenCalledTimes(2);
});

it("the farm can be shared once a minute, whatever the subject is", async () => {
  const shared: unknown[] = [];
  const owner = {};
  Notifier.listen(GameEventType.SHARE_TO_CHANNEL, (share) => shared.push(share), owner);
  GameDataFarm.lastShareTime = 0;
  const crop = await game.openWindow<TerritoryFarmShareWindow>("territory_farm_share_window", {
    cropId: 101,
    level: 2,
  });
  await tap(crop, "winNode.task.jump_btn1");
  Notifier.trigger(GameEventType.SHARE_COOL_DOWN);
  Notifier.ignoreScope(owner);
  expect(shared).toEqual([{ shareItemId: "farm_101", shareChannelType: 7 }]);
  closeAllWindows();
  const event = await game.openWindow<TerritoryFarmEventShareWindow>("territory_farm_event_share_window", {
    curEvent: 1,
  });
  const readState = () => [event.channels[0].interactable, event.channelLabels[2].text];
  expect(readState()).toEqual([false, expect.stringMatching(/^Friends\n(5\d|60) seconds$/)]);
  game.clock.advance(TIME_ONE_MIN_MSEC);
  await game.play(1.2);
  expect(readState()).toEqual([true, "Friends"]);
});

it("the log shows names as they were typed, with the right avatars", async () => {
  const path = "prefab/hall/territory/territory_farm/territory_farm_log_item_content";
  let cell = undefined as unknown as TerritoryFarmLogItemContent;
  farm.loadPrefab(path, farm.node, (node) => {
    cell = GF.addScriptComponent(node, "territory_farm_log_item_content") as TerritoryFarmLogItemContent;
  });
  await game.waitUntil(() => cell);
  const log = {
    CropId: TOMATO_ID,
    EventId: 3,
    OperatePlayerNick: "<b>i18n_27</b>,{1}",
    OperateTime: clock.now(),
  };
  const show = (LogType: number, fields = {}) =>
    cell.initData({ itemData: Object.assign(new GameEntity.CropLog(), { LogId: 17, LogType }, log, fields) });
  show(4);
  expect(cell.sentenceLabel.text).toContain(
    "&lt;b&gt;i18n_27&lt;/b&gt;,{1}</color> cared for your Tomato: Watering",
  );
  expect(cell.thankButton.node.active).toBe(true);
  expect(cell.goButton.active).toBe(false);
  expect(cell.thankLabel.text).toBe("Thank");
  Notifier.trigger(GameEventType.FARM_CROP_THANK_UPDATE, { thankedList: [17], isAllThank: false });
  expect(cell.thankLabel.text).toBe("Thanked");
  show(7, { EventId: 4 });
  expect(cell.sentenceLabel.text).toContain("Pests nibbled your Tomato: harvest <color=#f72025>-20%</color>");
  show(6, { OperatePlayerNick: "" });
  expect(cell.sentenceLabel.text).toEqual(expect.stringContaining("Cool Gloop"));
  expect(cell.goButton.active).toBe(true);
  const createHead = vi.spyOn(CommonHead, "createHead");
  show(4, { OperatePlayerId: 8, GloopImage: "19010004", UsingAvatar: 5 });
  expect(createHead.mock.lastCall?.[0]).toMatchObject({ url: "19010004", urlFrame: 5 });
  cell.node.destroy();
});

it("a crop's details show its current state if another player was faster", async () => {
  const { player, services } = play;
  const friend = createPlayer(services.players, 77);
  friend.record.MaxProgress = player.record.MaxProgress;
  void GameDataFarm.planting(TOMATO_SEED_ID, 0);
  await game.play(3);
  const crops = loadFarm(services.players, toPerson(player)).Crops.values();
  const CropUid = crops.find(({ PlotId }) => PlotId === 0)?.CropUid;
  game.clock.advance(18 * TIME_ONE_MIN_MSEC);
  await game.play(1.2);
  await tap(farm, `${PLOT_PATH}.soil`);
  const window = await findDetails();
  await game.play(1.2);
  expect(window.helpButton.active).toBe(true);
  expect(window.helpMark.active).toBe(false);
  sendRequest(friend, "DomainFarmCropDealEvent", { CropUid, TarPlayerId: player.id });
  await tap(window, "windowNode.bottom.pest_and_water_btn");
  await game.play(1.2);
  expect(window.helpButton.active).toBe(false);
  expect(window.helpMark.active).toBe(true);

  // The crop ripens, and is harvested before the window is notified.
  game.clock.advance(TIME_ONE_HOUR_MSEC);
  await game.play(1.2);
  expect(sendRequest(player, "DomainFarmCropTake", { CropUid, TarPlayerId: player.id }).Code).toBe(Code.Ok);
  await tap(window, "windowNode.bottom.get_turn");
  await game.play(0.5);
  expect(window.isValid && window.isShow).toBe(false);
  expect(getPrompts()).toEqual(["plant"]);
});

it("a harvest whose response was lost can't be requested again", async () => {
  void GameDataFarm.planting(TOMATO_SEED_ID, 0);
  await game.play(3);
  game.clock.advance(2 * TIME_ONE_HOUR_MSEC);
  await game.play(1.2);
  await tap(farm, `${PLOT_PATH}.soil`);
  const window = await findDetails();
  await game.play(1.2);
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  await tap(window, "windowNode.bottom.get_turn");
  play.services.disconnect();
  vi.restoreAllMocks();
  await game.play(1.5);
  play.services.reconnect();
  await game.play(1);
  expect(window.isValid && window.isShow).toBe(false);
  expect(getPrompts()).toEqual(["plant"]);
});

it("a new day resets the daily counters, even if the camp stays open", async () => {
  const { player, services } = play;
  const farm = loadFarm(services.players, toPerson(player));
  farm.HelpCrop.HelpCount = 10;
  saveFarm(services.players, farm);
  Notifier.trigger(GameEventType.TERRITORY_INFO_NEED_UPDATE);
  await game.play(0.5);
  const getHelpCount = () => GameDataFarm.selfFarmInfo?.HelpCrop.HelpCount;
  expect(getHelpCount()).toBe(10);
  game.clock.shiftWallClock(TIME_ONE_DAY_MSEC);
  await game.play(1.2);
  expect(getHelpCount()).toBe(0);
});
