import { beforeEach, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { PACT_SCROLL_ID } from "../support/items";

/** A guard with two stat bonuses, which joins when the collection book has 3 levels. */
const GUARD_ID = 1;
const CAPTAIN_ID = 19010001;
const OTHER_GLOOP_ID = 19010002;

let player: Player;
const getGuard = (id: number) => player.record.GuardMgr.Guards.get(id);
const getHoles = () => getGuard(GUARD_ID)?.Rules.get(1)?.Holes.values() ?? [];
const getGifts = () => getHoles().map(({ Attr }) => [Attr.AttrId, Attr.AttrValue]);
const getNewGifts = () => getHoles().map(({ NewAttr }) => [NewAttr.AttrId, NewAttr.AttrValue]);
const target = { GuardId: GUARD_ID, RuleId: 1 };

function setBookLevel(UnitLevel: number) {
  const unit = Object.assign(new GameEntity.Unit(), { UnitID: 1001, UnitLevel });
  player.record.CollectionMgr.EquipUnits.add(1001, unit);
  settle(player);
}

beforeEach(() => {
  seedRandom(5);
  player = createNewPlayer();
  return () => seedRandom();
});

it("joins at a certain level of the book, and only helps while it is assigned to the captain", () => {
  const { record } = player;
  addGloop(record, OTHER_GLOOP_ID);
  setBookLevel(2);
  expect(sendRequest(player, "GuardWear", { GuardId: GUARD_ID, GloopId: CAPTAIN_ID }).Code).toBe(
    Code.IllegalParameter,
  );
  setBookLevel(15);
  expect(record.GuardMgr.Guards.size).toBe(2);

  const captain = record.GloopManager.values().find(({ isBattle }) => isBattle);
  const wear = (GuardId: number, GloopId = 0) => sendRequest(player, "GuardWear", { GuardId, GloopId }).Code;
  const getBonuses = () => ["AttackProp", "HpProp", "RecoverProp"].map((name) => getBonus(name));
  const getBonus = (name: string) =>
    (record as unknown as Record<string, typeof record.AttackProp>)[name].MultiArea.get(5) ?? 0;
  const before = getBonuses();
  expect(wear(GUARD_ID, 19010040)).toBe(Code.GloopNotOwned);
  expect(wear(GUARD_ID, OTHER_GLOOP_ID)).toBe(Code.Ok);
  expect(getBonuses()).toEqual(before);
  expect(wear(GUARD_ID, captain?.ID)).toBe(Code.Ok);
  expect(getBonuses()).not.toEqual(before);
  expect(record.GloopManager.get(OTHER_GLOOP_ID)?.GuardId).toBe(0);

  // One guard replaces the other.
  expect(wear(2, captain?.ID)).toBe(Code.Ok);
  expect(getGuard(GUARD_ID)?.GloopId).toBe(0);
  expect(getGuard(2)?.GloopId).toEqual(captain?.ID);
  expect(captain?.GuardId).toBe(2);
  wear(2);
  expect(getBonuses()).toEqual(before);
  expect(captain?.GuardId).toBe(0);
});

it("rolls new bonuses next to the old ones, except for locked bonuses", () => {
  setBookLevel(3);
  const scrolls = getOrCreateStack(player.record, PACT_SCROLL_ID);
  const train = (LockHoles = "") => sendRequest(player, "GuardComprehend", { ...target, LockHoles }).Code;
  const lock = (HoleId: number) => sendRequest(player, "GuardSetHoleLock", { ...target, HoleId }).Code;
  const replace = () => sendRequest(player, "GuardReplace", target).Code;
  const first = getGifts();
  scrolls.Count = 9;
  // A locked bonus costs as much as the training, and at least one must be unlocked.
  expect(replace()).toBe(Code.NotServed);
  expect(train("1")).toBe(Code.TooFewItems);
  expect(train("1,2")).toBe(Code.IllegalParameter);
  expect(scrolls.Count).toBe(9);
  expect(getGifts()).toEqual(first);
  expect(lock(1)).toBe(Code.Ok);
  expect(lock(2)).toBe(Code.NotServed);
  expect(lock(7)).toBe(Code.NotServed);
  expect(getHoles()[0].State).toBe(1);

  scrolls.Count = 10;
  expect(train("1")).toBe(Code.Ok);
  expect(scrolls.Count).toBe(0);
  const rolled = getNewGifts();
  expect(rolled[0]).toEqual(["", 0]);
  expect(getGifts()).toEqual(first);
  expect(rolled[1][1]).toBeGreaterThan(0);
  expect(replace()).toBe(Code.Ok);
  expect(getGifts()).toEqual([first[0], rolled[1]]);
  expect(lock(1)).toBe(Code.Ok);
  expect(getHoles()[0].State).toBe(0);
  expect(replace()).toBe(Code.NotServed);

  // A bonus that is locked after the training is kept, too.
  scrolls.Count = 5;
  const before = getGifts();
  expect(train()).toBe(Code.Ok);
  expect(lock(2)).toBe(Code.Ok);
  expect(replace()).toBe(Code.Ok);
  expect(getGifts()[1]).toEqual(before[1]);
});

it("converts recovery bonuses of older records into effective ones", () => {
  setBookLevel(3);
  Object.assign(getHoles()[0].Attr, { AttrId: "RecoverProp", AttrValue: 0.2 });
  settle(player);
  expect(getGifts()[0]).toEqual(["CritDmgProp", 0.1]);
});
