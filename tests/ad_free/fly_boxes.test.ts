import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock, clock as wall } from "#engine/clock";
import { getCoinsPerMinute } from "#server/game/fights/income";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const COINS = 161;
const DIAMONDS = 162;
const BLESSING = 163;
const ids = { [COINS]: 100, [DIAMONDS]: 101, [BLESSING]: 102 };

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  player = createNewPlayer();
  player.record.MaxProgress = 220102011;
  settle(player);
});
afterEach(() => clock.restore());

const flyBoxes = () => player.record.FlyBoxMgr;
const open = (ADSType: number) => sendRequest(player, "ADSGetReward", { ADSType });
function advanceMinutes(minutes: number) {
  clock.shiftWallClock(minutes * 60_000);
  settle(player);
}

it("sends a chest now and then to players with enough progress", () => {
  advanceMinutes(9);
  expect(Object.values(ids)).toContain(flyBoxes().ID);
  expect(flyBoxes().BoxExpireTime).toBeGreaterThan(wall.now());
  advanceMinutes(4);
  expect(flyBoxes().ID).toBe(0);
  const stranger = createNewPlayer();
  clock.shiftWallClock(9 * 60_000);
  settle(stranger);
  expect(stranger.record.FlyBoxMgr.ID).toBe(0);
});

it("grants a chest's content for one ad, even if the chest expires during the ad", () => {
  const send = (placement: keyof typeof ids) => {
    flyBoxes().ID = ids[placement];
    flyBoxes().BoxExpireTime = wall.now() + 1000;
  };
  send(DIAMONDS);
  clock.shiftWallClock(30_000);
  expect(open(COINS).Code).toBe(Code.NotServed);
  expect(open(DIAMONDS).Rewards).toEqual({ 11011001: 400 });
  expect(open(DIAMONDS).Code).toBe(Code.NotServed);
  send(COINS);
  expect(open(COINS).Rewards, "for three hours").toEqual({
    11011002: 180 * getCoinsPerMinute(player.record),
  });
  send(BLESSING);
  const before = player.record.SkillCDProp.Value;
  open(BLESSING);
  expect(player.record.SkillCDProp.Value).not.toBe(before);
  advanceMinutes(11);
  expect(player.record.SkillCDProp.Value).toBe(before);
});
