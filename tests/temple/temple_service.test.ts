import { beforeEach, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { addGloop, countItem, getOrCreateStack } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const AWAKENED_GLOOP_ID = 19010043;
const OTHER_SSS_GLOOP_ID = 19010037;
/** SS gloops with their fragments; the last one doesn't have enough stars. */
const [FIRST_DONOR, SECOND_DONOR, THIRD_DONOR, YOUNG_DONOR] = [2, 6, 13, 15].map((number) => ({
  id: 19010000 + number,
  fragment: 11062000 + number,
}));

let player: Player;
beforeEach(() => {
  player = createNewPlayer();
  for (const { id, fragment } of [FIRST_DONOR, SECOND_DONOR, THIRD_DONOR, YOUNG_DONOR]) {
    addGloop(player.record, id);
    Object.assign(player.record.GloopManager.get(id) ?? {}, { Star: id === YOUNG_DONOR.id ? 8 : 9 });
    getOrCreateStack(player.record, fragment).Count = 70;
  }
});

const donateFragments = (shard: string, blopId = AWAKENED_GLOOP_ID) =>
  sendRequest(player, "Blop_Awaken_Progress_Bar", { blopId, shard }).Code;
const summon = () => sendRequest(player, "Blop_Awaken_Summon", { blopId: AWAKENED_GLOOP_ID });
const getProgress = () => player.record.BlopAwakeningMgr.get(AWAKENED_GLOOP_ID);

it.each([
  ["fragments of a gloop with eight stars", `${YOUNG_DONOR.fragment},5`, Code.IllegalParameter],
  ["other items", "11011001,5", Code.IllegalParameter],
  ["more than the bar takes", `${FIRST_DONOR.fragment},60,${SECOND_DONOR.fragment},41`, Code.NotServed],
  ["more than the player has", `${FIRST_DONOR.fragment},71`, Code.TooFewItems],
  ["the same fragments twice", `${FIRST_DONOR.fragment},40,${FIRST_DONOR.fragment},40`, Code.TooFewItems],
  ["no fragments", `${FIRST_DONOR.fragment},0`, Code.IllegalParameter],
  ["half a pair", `${FIRST_DONOR.fragment}`, Code.IllegalParameter],
  ["nothing", "", Code.IllegalParameter],
])("refuses an offer of %s", (_case, shard, code) => {
  expect(donateFragments(shard)).toEqual(code);
  expect(countItem(player.record, FIRST_DONOR.fragment)).toBe(70);
  expect(getProgress()).toBeUndefined();
});

it("awakens a gloop for a full bar, up to a maximum number", () => {
  expect(donateFragments(`${FIRST_DONOR.fragment},5`, OTHER_SSS_GLOOP_ID)).toBe(Code.IllegalParameter);
  expect(summon().Code).toBe(Code.TooFewItems);
  expect(donateFragments(`${FIRST_DONOR.fragment},60,${SECOND_DONOR.fragment},39`)).toBe(Code.Ok);
  expect(summon().Code).toBe(Code.TooFewItems);
  expect(donateFragments(`${THIRD_DONOR.fragment},1`)).toBe(Code.Ok);
  expect(countItem(player.record, THIRD_DONOR.fragment)).toBe(69);
  expect(summon()).toEqual({ Code: Code.Ok, Rewards: { 11061043: [11061043, 1] } });
  expect(player.record.GloopManager.get(AWAKENED_GLOOP_ID)?.Level).toBe(1);
  expect(getProgress()).toMatchObject({ ProgressBar: 0, SummonCount: 1 });

  Object.assign(getProgress() ?? {}, { ProgressBar: 100, SummonCount: 12 });
  expect(summon().Code).toBe(Code.HighestLevel);
  expect(donateFragments(`${FIRST_DONOR.fragment},1`)).toBe(Code.HighestLevel);
});

it("stays locked for players without three gloops with nine stars", () => {
  Object.assign(player.record.GloopManager.get(THIRD_DONOR.id) ?? {}, { Star: 8 });
  player.record.BlopAwakeningMgr.add(
    AWAKENED_GLOOP_ID,
    Object.assign(new GameEntity.BlopAwakeningItem(), { BlopId: AWAKENED_GLOOP_ID, ProgressBar: 100 }),
  );
  expect(donateFragments(`${FIRST_DONOR.fragment},1`)).toBe(Code.Locked);
  expect(summon().Code).toBe(Code.Locked);
});
