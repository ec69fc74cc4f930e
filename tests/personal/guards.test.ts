import { beforeEach, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { PACT_SCROLL } from "../support/items";

/** A guard with two stat bonuses, which joins when the book has 3 levels. */
const PEBBLE = 1;
const CAPTAIN = 19010001;
const OTHER = 19010002;

let player: Player;
const guardOf = (id: number) => player.record.GuardMgr.Guards.get(id);
const holes = () => guardOf(PEBBLE)?.Rules.get(1)?.Holes.values() ?? [];
const gifts = () => holes().map(({ Attr }) => [Attr.AttrId, Attr.AttrValue]);
const newGifts = () => holes().map(({ NewAttr }) => [NewAttr.AttrId, NewAttr.AttrValue]);
const named = { GuardId: PEBBLE, RuleId: 1 };

function raiseBook(UnitLevel: number) {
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
  addGloop(record, OTHER);
  raiseBook(2);
  expect(sendRequest(player, "GuardWear", { GuardId: PEBBLE, GloopId: CAPTAIN }).Code).toBe(
    Code.IllegalParameter,
  );
  raiseBook(15);
  expect(record.GuardMgr.Guards.size).toBe(2);

  const captain = record.GloopManager.values().find(({ isBattle }) => isBattle);
  const wear = (GuardId: number, GloopId = 0) => sendRequest(player, "GuardWear", { GuardId, GloopId }).Code;
  const strength = () => ["AttackProp", "HpProp", "RecoverProp"].map((name) => areaOf(name));
  const areaOf = (name: string) =>
    (record as unknown as Record<string, typeof record.AttackProp>)[name].MultiArea.get(5) ?? 0;
  const before = strength();
  expect([wear(PEBBLE, 19010040), wear(PEBBLE, OTHER)]).toEqual([Code.GloopNotOwned, Code.Ok]);
  expect(strength()).toEqual(before);
  expect(wear(PEBBLE, captain?.ID)).toBe(Code.Ok);
  expect(strength()).not.toEqual(before);
  expect(record.GloopManager.get(OTHER)?.GuardId).toBe(0);

  // One guard replaces the other.
  expect(wear(2, captain?.ID)).toBe(Code.Ok);
  expect([guardOf(PEBBLE)?.GloopId, guardOf(2)?.GloopId, captain?.GuardId]).toEqual([0, captain?.ID, 2]);
  wear(2);
  expect([strength(), captain?.GuardId]).toEqual([before, 0]);
});

it("rolls new bonuses next to the old ones, except for locked bonuses", () => {
  raiseBook(3);
  const scrolls = getOrCreateStack(player.record, PACT_SCROLL);
  const train = (LockHoles = "") => sendRequest(player, "GuardComprehend", { ...named, LockHoles }).Code;
  const lock = (HoleId: number) => sendRequest(player, "GuardSetHoleLock", { ...named, HoleId }).Code;
  const replace = () => sendRequest(player, "GuardReplace", named).Code;
  const first = gifts();
  scrolls.Count = 9;
  // A locked bonus costs as much as the training, and at least one must be unlocked.
  expect(replace()).toBe(Code.NotServed);
  expect(train("1")).toBe(Code.TooFewItems);
  expect(train("1,2")).toBe(Code.IllegalParameter);
  expect([scrolls.Count, gifts()]).toEqual([9, first]);
  expect([lock(1), lock(2), lock(7), holes()[0].State]).toEqual([Code.Ok, Code.NotServed, Code.NotServed, 1]);

  scrolls.Count = 10;
  expect([train("1"), scrolls.Count]).toEqual([Code.Ok, 0]);
  const rolled = newGifts();
  expect([rolled[0], gifts()]).toEqual([["", 0], first]);
  expect(rolled[1][1]).toBeGreaterThan(0);
  expect(replace()).toBe(Code.Ok);
  expect(gifts()).toEqual([first[0], rolled[1]]);
  expect([lock(1), holes()[0].State, replace()]).toEqual([Code.Ok, 0, Code.NotServed]);

  // A bonus that is locked after the training is kept, too.
  scrolls.Count = 5;
  const before = gifts();
  expect([train(), lock(2), replace()]).toEqual([Code.Ok, Code.Ok, Code.Ok]);
  expect(gifts()[1]).toEqual(before[1]);
});

it("converts recovery bonuses of older records into effective ones", () => {
  raiseBook(3);
  Object.assign(holes()[0].Attr, { AttrId: "RecoverProp", AttrValue: 0.2 });
  settle(player);
  expect(gifts()[0]).toEqual(["CritDmgProp", 0.1]);
});
