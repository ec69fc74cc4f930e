import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { getOrCreateStack, give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { MOUNT_FEED_ID } from "../support/items";

const BREAKTHROUGH_ITEM_ID = 11016002;
const ALPACA_ID = 11180101;
const TAPIR_ID = 11180102;
const WHALE_ID = 11180202;
const UNLOCK_STAGE_ID = 220604105;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock();
  player = createNewPlayer();
  player.record.MaxProgress = UNLOCK_STAGE_ID + 1;
  // The server has been open for weeks.
  player.record.UgcManager.serverOpenTime = 0;
  sendRequest(player, "Mount_Unwear");
});
afterEach(() => clock.restore());

const getCode = (name: Parameters<typeof sendRequest>[1], claims = {}) =>
  sendRequest(player, name, claims).Code;

it("stays locked until the player has advanced far enough on the main line", () => {
  const beginner = createNewPlayer();
  expect(beginner.record.MountMgr.MountTier).toBe(0);
  expect(sendRequest(beginner, "Mount_Upgrade", { MountId: ALPACA_ID, Type: 1 }).Code).toBe(Code.Locked);
  expect(sendRequest(beginner, "Mount_Wear", { MountId: ALPACA_ID }).Code).toBe(Code.Locked);
});

it("feeds the junior mounts level by level, with all available food, up to the next tier", () => {
  const { MountMgr } = player.record;
  const feed = (MountId = ALPACA_ID) => getCode("Mount_Upgrade", { MountId, Type: 1 });
  expect(MountMgr.MountTier).toBe(1);
  expect(MountMgr.MountLevel).toBe(1);
  expect(feed()).toBe(Code.TooFewItems);
  const before = player.record.AttackProp.Value;
  getOrCreateStack(player.record, MOUNT_FEED_ID).Count = 6;
  expect(feed()).toBe(Code.Ok);
  expect(MountMgr.MountLevel).toBe(2);
  expect(feed()).toBe(Code.Ok);
  expect(MountMgr.MountLevelExp).toBe(4);
  expect(player.record.AttackProp.Value / before).toBeCloseTo(1.35 / 1.3);

  Object.assign(MountMgr, { MountLevel: 10, MountLevelExp: 0 });
  getOrCreateStack(player.record, BREAKTHROUGH_ITEM_ID).Count = 10;
  expect(feed()).toBe(Code.Ok);
  expect(MountMgr.MountTier).toBe(2);
  expect(MountMgr.MountLevel).toBe(1);
  // This is more than the level costs, as for a player who had paid before the price was lowered.
  MountMgr.MountLevelExp = 1000;
  expect(feed(11180102)).toBe(Code.Ok);
  expect(MountMgr.MountLevel).toBe(2);
  expect(MountMgr.MountLevelExp).toBe(0);
  expect(feed()).toBe(Code.IllegalParameter);
  expect(getCode("Mount_Wear", { MountId: ALPACA_ID })).toBe(Code.Ok);
  expect(getCode("Mount_Wear", { MountId: 11180103 })).toBe(Code.IllegalParameter);
  Object.assign(MountMgr, { MountTier: 7, MountLevel: 10 });
  expect(feed(11180107)).toBe(Code.HighestLevel);
  expect(feed(TAPIR_ID)).toBe(Code.IllegalParameter);
});

it("upgrades a senior mount with copies of it, and equips its skill", () => {
  const { MountMgr } = player.record;
  give(player.record, [{ itemId: WHALE_ID, count: 3 }]);
  const upgrade = () => getCode("Mount_Upgrade", { MountId: WHALE_ID, Type: 1 });
  expect(getCode("Mount_Wear", { MountId: WHALE_ID })).toBe(Code.IllegalParameter);
  expect(getCode("Mount_Skill_Wear", { MountId: WHALE_ID })).toBe(Code.Locked);
  expect(upgrade()).toBe(Code.Ok);
  expect(getCode("Mount_Wear", { MountId: WHALE_ID })).toBe(Code.Ok);
  expect(MountMgr.BattleMountId).toBe(WHALE_ID);
  expect(getCode("Mount_Skill_Wear", { MountId: WHALE_ID })).toBe(Code.Ok);
  expect(MountMgr.BattleSkillMountGroupIds.get(1)).toBe(WHALE_ID);
  expect(MountMgr.BattleSkillMountIds.get(1)).toEqual(100 * WHALE_ID + 1);
  // The skill grows with the mount. The fourth star takes two copies.
  expect(upgrade()).toBe(Code.Ok);
  expect(upgrade()).toBe(Code.Ok);
  expect(upgrade()).toBe(Code.TooFewItems);
  expect(MountMgr.BattleSkillMountIds.get(1)).toBe(100 * WHALE_ID + 3);
  expect(getCode("Mount_Skill_Unwear", { Type: 1 })).toBe(Code.Ok);
  expect(MountMgr.BattleSkillMountGroupIds.size).toBe(0);
  expect(MountMgr.BattleSkillMountIds.size).toBe(0);
  expect(getCode("Mount_Skill_Wear", { MountId: ALPACA_ID })).toBe(Code.IllegalParameter);
});
