import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { createMember } from "#server/chat/chat_store";
import { createStack } from "#server/game/bag";
import { getDayEnd, parseDateMs } from "#server/game/days";
import { loadFarm as farmLand, saveFarm } from "#server/game/farm/farm_land";
import { toPerson } from "#server/game/inhabitants/player_directory";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { assignLiege } from "#server/game/territory/territory_bonds";
import { createFighter } from "../../battle/fighter";
import { sendRequest } from "../../server/game/new_player";
import { CARROT_SEED_ID, CREAM_ID } from "../../support/items";

const ALL_UNLOCKED_STAGE_ID = 220301011;
/** ID of an inhabitant. */
const LIEGE_ID = 900_000_001;
const TOMATO_SEED_ID = 11210002;
const PUMPKIN_SEED_ID = 11210005;
const EGG_ID = 11210101;
const EXPERIENCE_ID = 11022036;
const HARVEST_COIN_ID = 11022037;
const TOMATO_ID = 11220002;
const PUMPKIN_ID = 11220005;

let now: number;
let player: Player;

function decodeFarm(snapshot: SentSnapshot) {
  const farm = new GameEntity.GameDomainFarm();
  farm.MsgReadFromBuffer(snapshot);
  return farm;
}

const requestOwnFarm = (sender = player) => decodeFarm(sendRequest(sender, "DomainQueryMain").FarmData);
const requestFarm = (PlayerUid: number, sender = player) =>
  decodeFarm(sendRequest(sender, "DomainQueryOther", { PlayerUid }).FarmData);
const countItem = (item: number, { record } = player) => record.BagManager.get(item)?.Count ?? 0;
const plant = (CropSeedId: number, PlotId: number, sender = player) =>
  sendRequest(sender, "DomainFarmCropPlant", { CropSeedId, PlotId });
const getLogTypes = (sender = player) =>
  requestOwnFarm(sender)
    .LogMgr.values()
    .map(({ LogType }) => LogType);
const takeCrop = (CropUid: number, TarPlayerId: number, sender = player) =>
  sendRequest(sender, "DomainFarmCropTake", { CropUid, TarPlayerId });

function unlockFarm({ record }: Player) {
  Object.assign(record, { MaxProgress: ALL_UNLOCKED_STAGE_ID });
  record.UgcManager.serverOpenTime = now - 30 * TIME_ONE_DAY_MSEC;
  for (const seed of [CARROT_SEED_ID, TOMATO_SEED_ID, EGG_ID, GEM_ID])
    record.BagManager.add(seed, createStack(seed, 10_000));
}

function createSecondPlayer(strength: number) {
  const twin = player.players.create(8);
  twin.record.MsgReadFromBuffer(createFighter(strength, 8).record.MsgWriteAll(), true);
  unlockFarm(twin);
  settle(twin);
  return twin;
}

beforeEach(() => {
  vi.restoreAllMocks();
  now = parseDateMs("2026-12-30 10:05:00");
  vi.spyOn(clock, "now").mockImplementation(() => now);
  player = createFighter(3000);
  unlockFarm(player);
  settle(player);
});

it("a crop is planted, cared for and harvested", () => {
  expect(plant(EGG_ID, 0).Code).toBe(Code.IllegalParameter);
  expect(plant(CARROT_SEED_ID, 100).Code).toBe(Code.IllegalParameter);
  expect(plant(11210003, 0).Code).toBe(Code.Locked);
  const [crop] = decodeFarm(plant(TOMATO_SEED_ID, 2).FarmData).Crops.values();
  expect(crop.PlotId).toBe(2);
  expect(countItem(TOMATO_SEED_ID)).toBe(9999);
  expect(plant(CARROT_SEED_ID, 2).Code).toBe(Code.LandHasChanged);
  const requestCare = () =>
    sendRequest(player, "DomainFarmCropDealEvent", { CropUid: crop.CropUid, TarPlayerId: player.id });
  expect(requestCare().Code).toBe(Code.LandHasChanged);
  expect(takeCrop(crop.CropUid, player.id).Code).toBe(Code.LandHasChanged);

  now += 18 * TIME_ONE_MIN_MSEC;
  expect(sendRequest(player, "DomainCheckUpdate").Data).toBe(6);
  expect(requestCare().Code).toBe(Code.Ok);
  expect(requestCare().Code).toBe(Code.LandHasChanged);
  expect(requestOwnFarm().HelpCrop.HelpState).toBe(1);
  now += TIME_ONE_MIN_MSEC;
  expect(requestOwnFarm().HelpCrop.HelpState).toBe(2);
  expect(sendRequest(player, "DomainCheckUpdate").Data).toBe(7);
  expect(sendRequest(player, "DomainFarmCropHelpEventTake").Rewards).toEqual({
    [EXPERIENCE_ID]: 3,
    [HARVEST_COIN_ID]: 4,
  });
  expect(sendRequest(player, "DomainFarmCropHelpEventTake").Code).toBe(Code.NotServed);

  now = crop.PlatTime + TIME_ONE_HOUR_MSEC;
  player.takePushes();
  settle(player);
  expect(player.takePushes().length).toBe(1);
  expect(sendRequest(player, "DomainCheckUpdate").Data).toBe(8);
  const { Rewards, FarmData } = takeCrop(crop.CropUid, player.id);
  expect(Rewards).toEqual({ [TOMATO_ID]: 6, [EXPERIENCE_ID]: 15 });
  expect(decodeFarm(FarmData).Crops.size).toBe(0);
  expect(getLogTypes()[0]).toBe(1);
  expect(getLogTypes().at(-1)).toBe(2);
  expect(sendRequest(player, "DomainFarmCropExchange", { ItemId: TOMATO_ID, ItemCount: 2 }).Rewards).toEqual({
    [HARVEST_COIN_ID]: 14,
  });
  expect(sendRequest(player, "DomainFarmCropExchange", { ItemId: TOMATO_ID, ItemCount: 200 }).Code).toBe(
    Code.TooFewItems,
  );
});

it("players help each other, steal, and drive thieves away", () => {
  const other = createSecondPlayer(9000);
  const [crop] = decodeFarm(plant(TOMATO_SEED_ID, 0).FarmData).Crops.values();
  const { CropUid } = crop;
  assignLiege(player.players, toPerson(other), LIEGE_ID);
  now += 18 * TIME_ONE_MIN_MSEC;
  sendRequest(other, "DomainFarmCropDealEvent", { CropUid, TarPlayerId: player.id });
  now += TIME_ONE_MIN_MSEC;
  expect(getLogTypes().at(-1)).toBe(4);
  expect(getLogTypes(other).at(-1)).toBe(3);
  const lieges = [player, other].map((who) => requestOwnFarm(who).LogMgr.values().at(-1)?.MasterPlayerId);
  expect(lieges, "the helper's liege").toEqual([LIEGE_ID, LIEGE_ID]);
  const thanked = toSnapshot(sendRequest(player, "DomainFarmCropThank", { LogId: 0 }).CropLogs);
  expect(Object.values(thanked).length).toBe(1);
  expect(sendRequest(player, "DomainFarmCropThank", { LogId: 0 }).CropLogs.length).toBe(1);

  now = crop.PlatTime + TIME_ONE_HOUR_MSEC;
  expect(takeCrop(CropUid, player.id, createPlayer(player.players, 9)).Code, "thief without a farm").toBe(
    Code.Locked,
  );
  const theft = takeCrop(CropUid, player.id, other);
  expect(theft.Code).toBe(Code.Ok);
  expect(theft.Rewards).toBeUndefined();
  expect(requestOwnFarm(other).StealCrop.StealState).toBe(1);
  expect(requestFarm(player.id, other).Crops.get(CropUid)?.BeStealCropInfo.StealPlayerId).toBe(other.id);
  now += TIME_ONE_MIN_MSEC;
  expect(getLogTypes().at(-1)).toBe(6);
  expect(getLogTypes(other).at(-1)).toBe(5);
  expect(sendRequest(other, "DomainFarmCropStealTake").Rewards).toEqual({ [TOMATO_ID]: 1 });

  // The second time, the owner harvests before the thief has finished.
  takeCrop(CropUid, player.id, other);
  expect(takeCrop(CropUid, player.id).Rewards[TOMATO_ID]).toBeGreaterThan(3);
  expect(requestOwnFarm(other).StealCrop.StealState).toBe(0);
  expect(getLogTypes(other).at(-1)).toBe(8);
  expect(sendRequest(other, "DomainFarmCropStealTake").Code).toBe(Code.NotServed);
});

it("a helper returns even if the time runs out during another change on the farm", () => {
  const [{ CropUid }] = decodeFarm(plant(TOMATO_SEED_ID, 0).FarmData).Crops.values();
  now += 18 * TIME_ONE_MIN_MSEC;
  sendRequest(player, "DomainFarmCropDealEvent", { CropUid, TarPlayerId: player.id });
  const farm = farmLand(player.players, toPerson(player));
  now += TIME_ONE_MIN_MSEC;
  saveFarm(player.players, farm);
  expect(sendRequest(player, "DomainFarmCropHelpEventTake").Code).toBe(Code.Ok);
});

it("thieves leave at least two thirds of a crop, however often they come", () => {
  const other = createSecondPlayer(9000);
  for (const item of [PUMPKIN_SEED_ID, EXPERIENCE_ID])
    player.record.BagManager.add(item, createStack(item, 10_000));
  const [{ CropUid, PlatTime }] = decodeFarm(plant(PUMPKIN_SEED_ID, 0).FarmData).Crops.values();
  now = PlatTime + 8 * TIME_ONE_HOUR_MSEC;
  const steal = () => takeCrop(CropUid, player.id, other).Code;
  for (let theft = 0; theft < 3; theft++) {
    expect(steal()).toBe(Code.Ok);
    expect(steal()).toBe(Code.OpponentBusy);
    now += TIME_ONE_MIN_MSEC;
    expect(steal()).toBe(Code.Wait);
    expect(sendRequest(other, "DomainFarmCropStealTake").Code).toBe(Code.Ok);
  }
  // The crop had four pumpkins.
  expect(steal()).toBe(Code.LandHasChanged);
  expect(takeCrop(CropUid, player.id).Rewards[PUMPKIN_ID]).toBe(3);
});

it("a theft across the daily reset takes as long as before, and succeeds", () => {
  const other = createSecondPlayer(9000);
  const [{ CropUid }] = decodeFarm(plant(TOMATO_SEED_ID, 0).FarmData).Crops.values();
  const day = getDayEnd();
  now = day - 2 * TIME_ONE_MIN_MSEC;
  const farm = requestOwnFarm(other);
  farm.StealCrop.StealCount = 10;
  farm.HelpCrop.HelpCount = 10;
  saveFarm(player.players, farm);
  expect(takeCrop(CropUid, player.id, other).Code).toBe(Code.Ok);
  now = day - 1000;
  plant(CARROT_SEED_ID, 1, other);
  const states = [1, 7.9, 8].map((minutes) => {
    now = day + minutes * TIME_ONE_MIN_MSEC;
    return requestOwnFarm(other).StealCrop.StealState;
  });
  expect(states).toEqual([1, 1, 2]);
  expect(requestOwnFarm(other).StealCrop.StealCount).toBe(1);
  expect(requestOwnFarm(other).HelpCrop.HelpCount, "the daily count is reset").toBe(0);
  expect(sendRequest(other, "DomainFarmCropStealTake").Rewards).toEqual({ [TOMATO_ID]: 1 });
});

it("inhabitants' farms change over time, and players can act on them", () => {
  const ownId = player.id;
  const neighbors = Array.from({ length: 40 }, (_, index) => 900_000_001 + index);
  const farms = neighbors.map((id) => requestFarm(id));
  const crops = farms.flatMap(({ PlayerId, Crops }) => Crops.values().map((crop) => ({ PlayerId, crop })));
  const watched = crops.filter(({ crop }) => crop.BeStealCropInfo.StealState === 1);
  expect(crops.length).toBeGreaterThan(120);
  expect(watched.length).toBeGreaterThan(0);
  expect(watched.length).toBeLessThan(20);

  const [{ PlayerId: TarPlayerId, crop }] = watched;
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = 1e30;
  settle(player);
  const fight = sendRequest(player, "DomainFarmCropHelpSteal", { CropUid: crop.CropUid, TarPlayerId });
  expect(fight.Code).toBe(Code.Ok);
  expect(fight.FightInfo.length).toBeGreaterThan(100);
  expect(Object.keys(fight.Rewards)).toHaveLength(2);
  expect(requestFarm(TarPlayerId).Crops.get(crop.CropUid)?.BeStealCropInfo.StealState).toBe(0);
  expect(getLogTypes()).toEqual([12]);
  expect(requestOwnFarm().LogMgr.values().at(-1)?.CropUid, "not in the log of an own crop").toBe(0);
  const record = { CropUid: crop.CropUid, TarPlayerId };
  expect(sendRequest(player, "DomainFarmCropRecord", record)).toHaveProperty("Crop");
  expect(sendRequest(player, "DomainFarmCropRecord", { CropUid: 1, TarPlayerId: ownId })).toEqual({
    Code: Code.Ok,
  });
});

it("an animal grows with every spin of its wheel", () => {
  seedRandom(5);
  const [animal] = decodeFarm(plant(EGG_ID, 100).FarmData).Crops.values();
  const { CropUid } = animal;
  const spinWheel = (sender = player) =>
    sendRequest(sender, "DomainFarmCropWatering", {
      TargetUid: 7,
      TargetCropUid: CropUid,
      RelationShipType: 2,
    });
  const claimStage = (Stage: number) =>
    sendRequest(player, "DomainFarmCropGetStageReward", { CropUid, Stage });
  expect(claimStage(2).Code, "the animal has not reached stage 2").toBe(Code.IllegalParameter);
  const first = spinWheel();
  expect(countItem(GEM_ID)).toBe(9800);
  expect([1, 2, 3, 4, 5, 6, 7, 8].includes(first.RewardId)).toBe(true);
  for (let remaining = 14; remaining > 0; remaining--) expect(spinWheel().Code).toBe(Code.Ok);
  expect(spinWheel().Code).toBe(Code.LandHasChanged);
  const getExperience = () => requestOwnFarm().Crops.get(CropUid)?.Exp ?? 0;
  expect(getExperience()).toBeGreaterThan(15_000);
  const friend = createSecondPlayer(100);
  player.takePushes();
  expect([spinWheel(friend).Code, player.takePushes().length], "the owner is notified").toEqual([Code.Ok, 1]);
  const spinFourTimes = () => [1, 2, 3, 4].map(() => spinWheel(friend).Code);
  expect(spinFourTimes(), "limit for players who are not friends").toEqual([
    Code.Ok,
    Code.Ok,
    Code.LandHasChanged,
    Code.LandHasChanged,
  ]);
  friend.players.shared
    .getCollection("chatMembers")
    .put(friend.id, { ...createMember(), friends: [player.id] });
  expect(spinFourTimes()).toEqual([Code.Ok, Code.Ok, Code.Ok, Code.LandHasChanged]);
  expect(claimStage(2).Rewards, "with cream, because the party is running").toHaveProperty(`${CREAM_ID}`, 1);
  expect(claimStage(2).Code).toBe(Code.AlreadyClaimed);
  expect(claimStage(5).Code).toBe(Code.IllegalParameter);
  expect(sendRequest(player, "DomainFarmCropHarvest", { CropUid }).Code).toBe(Code.LandHasChanged);
  // Pretend that the player's other animals have used up all spins of the day.
  player.record.DomainMgr.DayCropWateringCount = 1000;
  // Continue on the next days.
  for (let day = 0; day < 4; day++) {
    now += TIME_ONE_DAY_MSEC;
    for (let remaining = 15; remaining > 0; remaining--) spinWheel();
  }
  expect(getExperience()).toBeGreaterThanOrEqual(53_000);
  const experience = countItem(EXPERIENCE_ID);
  const harvest = () => sendRequest(player, "DomainFarmCropHarvest", { CropUid }).Code;
  expect(harvest()).toBe(Code.Ok);
  expect(harvest()).toBe(Code.NotServed);
  expect(countItem(EXPERIENCE_ID)).toEqual(experience + 60);
  expect(requestOwnFarm().Crops.size).toBe(0);
  seedRandom();
});
