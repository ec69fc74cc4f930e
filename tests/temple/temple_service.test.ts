import { beforeEach, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { addGloop, countOf, getOrCreateStack } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const AWAKENED = 19010043;
const OTHER_SSS = 19010037;
/** SS gloops with their fragments; the last one doesn't have enough stars. */
const [FIRST, SECOND, THIRD, YOUNG] = [2, 6, 13, 15].map((number) => ({
  id: 19010000 + number,
  fragment: 11062000 + number,
}));

let player: Player;
beforeEach(() => {
  player = createNewPlayer();
  for (const { id, fragment } of [FIRST, SECOND, THIRD, YOUNG]) {
    addGloop(player.record, id);
    Object.assign(player.record.GloopManager.get(id) ?? {}, { Star: id === YOUNG.id ? 8 : 9 });
    getOrCreateStack(player.record, fragment).Count = 70;
  }
});

const donateFragments = (shard: string, blopId = AWAKENED) =>
  sendRequest(player, "Blop_Awaken_Progress_Bar", { blopId, shard }).Code;
const summon = () => sendRequest(player, "Blop_Awaken_Summon", { blopId: AWAKENED });
const progress = () => player.record.BlopAwakeningMgr.get(AWAKENED);

it.each([
  ["fragments of a gloop with eight stars", `${YOUNG.fragment},5`, Code.IllegalParameter],
  ["other items", "11011001,5", Code.IllegalParameter],
  ["more than the bar takes", `${FIRST.fragment},60,${SECOND.fragment},41`, Code.NotServed],
  ["more than the player has", `${FIRST.fragment},71`, Code.TooFewItems],
  ["the same fragments twice", `${FIRST.fragment},40,${FIRST.fragment},40`, Code.TooFewItems],
  ["no fragments", `${FIRST.fragment},0`, Code.IllegalParameter],
  ["half a pair", `${FIRST.fragment}`, Code.IllegalParameter],
  ["nothing", "", Code.IllegalParameter],
])("refuses an offer of %s", (_case, shard, code) => {
  expect([donateFragments(shard), countOf(player.record, FIRST.fragment), progress()]).toEqual([
    code,
    70,
    undefined,
  ]);
});

it("awakens a gloop for a full bar, up to a maximum number", () => {
  expect(donateFragments(`${FIRST.fragment},5`, OTHER_SSS)).toBe(Code.IllegalParameter);
  expect(summon().Code).toBe(Code.TooFewItems);
  expect(donateFragments(`${FIRST.fragment},60,${SECOND.fragment},39`)).toBe(Code.Ok);
  expect(summon().Code).toBe(Code.TooFewItems);
  expect(donateFragments(`${THIRD.fragment},1`)).toBe(Code.Ok);
  expect(countOf(player.record, THIRD.fragment)).toBe(69);
  expect(summon()).toEqual({ Code: Code.Ok, Rewards: { 11061043: [11061043, 1] } });
  expect(player.record.GloopManager.get(AWAKENED)?.Level).toBe(1);
  expect(progress()).toMatchObject({ ProgressBar: 0, SummonCount: 1 });

  Object.assign(progress() ?? {}, { ProgressBar: 100, SummonCount: 12 });
  expect(summon().Code).toBe(Code.HighestLevel);
  expect(donateFragments(`${FIRST.fragment},1`)).toBe(Code.HighestLevel);
});

it("stays locked for players without three gloops with nine stars", () => {
  Object.assign(player.record.GloopManager.get(THIRD.id) ?? {}, { Star: 8 });
  player.record.BlopAwakeningMgr.add(
    AWAKENED,
    Object.assign(new GameEntity.BlopAwakeningItem(), { BlopId: AWAKENED, ProgressBar: 100 }),
  );
  expect([donateFragments(`${FIRST.fragment},1`), summon().Code]).toEqual([Code.Locked, Code.Locked]);
});
