import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock, clock as wall } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { getCoinsPerMinute } from "#server/game/fights/income";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { tables } from "#server/game/tables";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const COINS_PLACEMENT = 161;
const GEMS_PLACEMENT = 162;
const BLESSING_PLACEMENT = 163;
const chestIds = { [COINS_PLACEMENT]: 100, [GEMS_PLACEMENT]: 101, [BLESSING_PLACEMENT]: 102 };

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  player = createNewPlayer();
  player.record.MaxProgress = 220102011;
  settle(player);
});
afterEach(() => clock.restore());

const getChestRecord = () => player.record.FlyBoxMgr;
const openChest = (ADSType: number) => sendRequest(player, "ADSGetReward", { ADSType });
function advanceMinutes(minutes: number) {
  clock.shiftWallClock(minutes * 60_000);
  settle(player);
}

it("sends a chest now and then to players with enough progress", () => {
  advanceMinutes(9);
  expect(Object.values(chestIds)).toContain(getChestRecord().ID);
  expect(getChestRecord().BoxExpireTime).toBeGreaterThan(wall.now());
  advanceMinutes(4);
  expect(getChestRecord().ID).toBe(0);
  const stranger = createNewPlayer();
  clock.shiftWallClock(9 * 60_000);
  settle(stranger);
  expect(stranger.record.FlyBoxMgr.ID).toBe(0);
});

it("only sends chests whose ads are left for today", () => {
  const useUpAds = (placement: number) => {
    const DayTimes = tables.ADSConfigData.getOne(placement)?.times;
    player.record.ADSManager.ADSInfos.add(placement, Object.assign(new GameEntity.ADSInfo(), { DayTimes }));
  };
  for (const placement of [COINS_PLACEMENT, BLESSING_PLACEMENT]) useUpAds(placement);
  advanceMinutes(9);
  expect(getChestRecord().ID).toBe(chestIds[GEMS_PLACEMENT]);
  useUpAds(GEMS_PLACEMENT);
  advanceMinutes(9);
  expect(getChestRecord().ID).toBe(0);
});

it("grants a chest's content for one ad, even if the chest expires during the ad", () => {
  const sendChest = (placement: keyof typeof chestIds) => {
    getChestRecord().ID = chestIds[placement];
    getChestRecord().BoxExpireTime = wall.now() + 1000;
  };
  sendChest(GEMS_PLACEMENT);
  clock.shiftWallClock(30_000);
  expect(openChest(COINS_PLACEMENT).Code).toBe(Code.NotServed);
  expect(openChest(GEMS_PLACEMENT).Rewards).toEqual({ 11011001: 400 });
  expect(openChest(GEMS_PLACEMENT).Code).toBe(Code.NotServed);
  sendChest(COINS_PLACEMENT);
  expect(openChest(COINS_PLACEMENT).Rewards, "for three hours").toEqual({
    11011002: 180 * getCoinsPerMinute(player.record),
  });
  sendChest(BLESSING_PLACEMENT);
  const before = player.record.SkillCDProp.Value;
  openChest(BLESSING_PLACEMENT);
  expect(player.record.SkillCDProp.Value).not.toBe(before);
  advanceMinutes(11);
  expect(player.record.SkillCDProp.Value).toBe(before);
});
