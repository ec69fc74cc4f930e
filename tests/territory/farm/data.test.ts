import { beforeEach, expect, it, vi } from "vitest";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getFarmLevel } from "#scripts/game_data/rules/farm_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Farm } from "#scripts/territory/farm/farm_events";
import { GameDataFarm } from "#scripts/territory/farm/gamedata_farm";
import { Code } from "#server/game/request_error";
import { type OpenHall, openHall, recordEvents } from "../../hall/open_hall";
import { CARROT_SEED_ID } from "../../support/items";

const EGG_ID = 11210101;
const CALF_ID = 101;
const OTHER_PLAYER_ID = 12;

let hall: OpenHall;

/** Creates a farm with the given seeds, by plot. */
function createFarm(seeds: Record<number, number>): Farm {
  const farm = Object.assign(new GameEntity.GameDomainFarm(), { PlayerId: 7 });
  for (const [plot, CropSeedId] of Object.entries(seeds)) {
    const crop = new GameEntity.GameDomainCrop();
    const { fruitID: CropId = 0 } = ConfigLoad.FarmSeedConfigData.getOne(CropSeedId) ?? {};
    Object.assign(crop, { CropUid: Number(plot) + 1, CropSeedId, CropId, PlotId: Number(plot), Exp: 35_000 });
    farm.Crops.add(crop.CropUid, crop);
  }
  return farm;
}
const encodeFarm = (farm: Farm) => encodeSnapshot(farm.MsgWriteAll());

beforeEach(async () => {
  hall = await openHall();
});

it("assigns crops to their plots", () => {
  const errors = vi.spyOn(console, "error").mockReturnValue();
  const { landList, cropLandList } = GameDataFarm.getLandList(
    createFarm({ 100: EGG_ID, 2: CARROT_SEED_ID, 1: 5 }).Crops,
  );
  expect(landList.length).toBe(1);
  expect(landList[0].growcfg?.level).toBe(4);
  expect(landList[0].cropInfo?.CropId).toBe(CALF_ID);
  expect(cropLandList.map(({ growCfg }) => growCfg?.ID)).toEqual([undefined, undefined, 11220001, undefined]);
  expect(errors).toHaveBeenCalledTimes(1);
  expect(GameDataFarm.getLandList(createFarm({}).Crops)).toEqual({
    landList: [{}],
    cropLandList: [{}, {}, {}, {}],
  });
});

it("the wheel stops at the given sector, whatever its angle is", () => {
  const wheel = GameDataFarm.creatWheel(CALF_ID);
  GameDataFarm.resetLastAngle = 0;
  expect([2, 5].map((index) => GameDataFarm.getEndAngle(wheel[index].wheelId, CALF_ID))).toEqual([
    2430, 2025,
  ]);
  expect(GameDataFarm.WheelObj).toMatchObject({ idx: 5, startAngle: 225 });
  vi.spyOn(console, "error").mockReturnValue();
  expect(GameDataFarm.getEndAngle(99, CALF_ID)).toBeUndefined();
  expect(GameDataFarm.getWheelRewards(CALF_ID).map(({ cfg, progress }) => [cfg.level, progress])).toEqual([
    [2, 5 / 53],
    [3, 15 / 53],
    [4, 30 / 53],
    [5, 1],
  ]);
});

it("counts a player's spins of the day, and lists each player's best results once", () => {
  const [crop] = createFarm({ 100: EGG_ID }).Crops.values();
  const now = ServerTime.getServerTimeMS();
  for (const [PlayerUid, hits] of [
    [7, [8, 8, 7, 1]],
    [OTHER_PLAYER_ID, [8]],
  ] as const) {
    const spins = new GameEntity.PlayerWateringRecord();
    for (const [index, RewardId] of hits.entries()) {
      const spin = Object.assign(new GameEntity.CropWateringRecord(), {
        PlayerUid,
        RewardId,
        WateringTime: now,
      });
      spins.Details.add(index + 1, encodeSnapshot(spin.MsgWriteAll()));
    }
    crop.PlayerWateringRecords.add(PlayerUid, encodeSnapshot(spins.MsgWriteAll()));
  }
  const { waterRecords, waterCntPreDay } = GameDataFarm.getWaterRecords(crop.PlayerWateringRecords, 7);
  expect(waterRecords.map(({ RewardId }) => RewardId)).toEqual([8, 7, 8]);
  expect(waterCntPreDay).toBe(4);
  expect(GameDataFarm.sponsorRecord(crop.PlayerWateringRecords, 7)).toBe(18_000);
  expect(GameDataFarm.sponsorRecord(crop.PlayerWateringRecords, 99)).toBe(0);
  vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(now + TIME_ONE_DAY_MSEC);
  expect(GameDataFarm.getWaterRecords(crop.PlayerWateringRecords, 7).waterCntPreDay).toBe(0);
});

it.each([
  [0, [1, 0, 20]],
  [20, [2, 0, 60]],
  [1_016_111, [6, 0, 999_999]],
])("converts %d experience to a level", (experience, [curLv, curExp, curNeedExp]) => {
  expect(getFarmLevel(ConfigLoad.FarmLevelConfigData, experience)).toEqual({ curLv, curExp, curNeedExp });
});

it("planting updates the right plot, and sends one request for two taps", async () => {
  const [plots, special] = [GameEventType.FARM_CROP_LAND_UPDATE, GameEventType.FARM_CROP_UPDATE].map(
    recordEvents,
  );
  const planted = [GameDataFarm.planting(CARROT_SEED_ID, 2), GameDataFarm.planting(CARROT_SEED_ID, 2)];
  expect(hall.takeRequests("DomainFarmCropPlant")).toHaveLength(1);
  await hall.server.respond("DomainFarmCropPlant", {
    Code: 0,
    FarmData: encodeFarm(createFarm({ 2: CARROT_SEED_ID })),
  });
  expect((await Promise.all(planted)).map(Boolean)).toEqual([true, false]);
  expect(GameDataFarm.landPos).toBe(2);
  expect(GameDataFarm.plantSeed).toBe(CARROT_SEED_ID);
  expect(plots.length).toBe(1);
  expect(special.length).toBe(0);

  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const spinResponse = GameDataFarm.watering(7, 101, 1, CALF_ID);
  await hall.server.respond("DomainFarmCropWatering", { Code: Code.SpunEnough });
  expect(await spinResponse).toBeUndefined();
  expect(tips.mock.calls).toEqual([["i18n_12472(50)"]]);
});

it("queued claims are sent one by one", async () => {
  GameDataFarm.rewardQueue.push(GameDataFarm.requestStealRewards, GameDataFarm.requestHelpRewards);
  GameDataFarm.checkCanReward();
  const requestNames = () => hall.server.takeRequests().map(({ name }) => name);
  expect(requestNames()).toEqual(["DomainFarmCropStealTake"]);
  GameDataFarm.checkCanReward();
  expect(requestNames()).toEqual(["DomainFarmCropHelpEventTake"]);
  GameDataFarm.checkCanReward();
  expect(requestNames()).toEqual([]);
});
