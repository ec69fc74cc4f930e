import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import { TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/shop/limited_gifts";
import { gloopBook, tables } from "#server/game/tables";
import { setMainProgress } from "../gear/game_with_gear";
import { createFightCheck } from "../server/game/fights";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const STAGE_OFFER_ID = 2;
const DATED_OFFER_ID = 9;
const FRAGMENTS_OFFER_ID = 15;
const TOOLS_OFFER_ID = 32;
const PICKAXE_ID = 11070001;
const FIRST_STAGE_ID = 220102105;
/** An offer that contains ring dust. It unlocks at an earlier stage than the rings. */
const DUST_OFFER = { id: 4, stage: 220107011, rings: 220206011 };
/** A stage that unlocks everything that the offers contain. */
const LATE_STAGE_ID = 220706011;

let player: Player;
let time: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  time = installFakeClock(Date.parse("2026-12-20T12:00:00"));
  player = createNewPlayer();
});
afterEach(() => time.restore());

const findOffer = (id: number) => player.record.TimeLimitMgr.get(id);

function setProgress(stage: number) {
  player.record.MaxProgress = stage;
  settle(player);
}

function advanceTime(seconds: number) {
  time.advance(seconds * 1000);
  settle(player);
}

/** Fulfills an offer's condition, by the offer's type. */
const fulfillCondition: Record<number, (condition: string) => void> = {
  1: (stage) => setProgress(Number(stage)),
  4: () => {},
  5: addStarredGloop,
  6: addStarredGloop,
  7: addStarredGloop,
  8(condition) {
    const [itemId, count] = condition.split(",").map(Number);
    const gloop = Object.values(gloopBook.getAll()).find(({ noumenonId }) => noumenonId === itemId);
    if (!gloop) throw new Error(`no gloop has the item ${itemId}`);
    if (gloop.quality !== "A") addGloop(player.record, gloop.ID);
    getOrCreateStack(player.record, gloop.fragmentID).Count = count - 1;
  },
  9(condition) {
    getOrCreateStack(player.record, Number.parseInt(condition, 10)).Count = 101;
  },
  10(condition) {
    const [kind, count] = condition.split(",").map(Number);
    const stage = kind === AppConst.DungeonTypeBossRush ? 310101001 : 320101001;
    for (let lost = 0; lost < count; lost++) {
      time.advance(10_000);
      expect(sendRequest(player, "FightDataCheck", {}, createFightCheck(stage, false)).Code).toBe(Code.Ok);
    }
  },
  // The record contains the next floor, not the last one that was won.
  20: (floor) => player.record.DungeonMgr.Records.add(AppConst.WestJourneyId, Number(floor) + 1),
};

function addStarredGloop(stars: string) {
  addGloop(player.record, 19010001);
  Object.assign(player.record.GloopManager.get(19010001) ?? {}, { Star: Number(stars) });
}

it.each(Object.values(tables.TimeLimitConfigData.getAll()).map((row) => [row.productId, row] as const))(
  "offers %s to a player who meets its condition",
  (_product, { ID, type, condition }) => {
    setMainProgress(player.record, FIRST_STAGE_ID - 1, 51010045);
    settle(player);
    expect(findOffer(ID)).toBeUndefined();
    player.record.MaxProgress = FIRST_STAGE_ID;
    fulfillCondition[type](condition);
    // Unlock the features that need the items, because the server holds an offer back until the player can
    // use everything in it.
    player.record.UgcManager.serverOpenTime = 0;
    setProgress(Math.max(player.record.MaxProgress, LATE_STAGE_ID));
    expect(findOffer(ID)).toMatchObject({ Type: type });
  },
);

it("makes an offer once, when its stage is reached, and none in the first stages", () => {
  setProgress(FIRST_STAGE_ID - 1);
  expect(player.record.TimeLimitMgr.size).toBe(0);
  setProgress(FIRST_STAGE_ID);
  const end = findOffer(STAGE_OFFER_ID)?.ExpireTime;
  expect(end).toBe(Date.parse("2026-12-20T14:00:00") / 1000);
  advanceTime(5 * TIME_ONE_DAY_SEC);
  expect(findOffer(STAGE_OFFER_ID)?.ExpireTime).toBe(end);
});

it("holds an offer back until the player can use everything in it", () => {
  setProgress(DUST_OFFER.stage);
  expect(findOffer(DUST_OFFER.id)).toBeUndefined();
  setProgress(DUST_OFFER.rings);
  // Rings only unlock when the server has been open for some days.
  expect(findOffer(DUST_OFFER.id)).toBeUndefined();
  advanceTime(4 * TIME_ONE_DAY_SEC);
  expect(findOffer(DUST_OFFER.id)).toBeDefined();
});

it("repeats a dated offer a day after it has expired, until it is bought", () => {
  setProgress(FIRST_STAGE_ID);
  const first = findOffer(DATED_OFFER_ID)?.ExpireTime ?? 0;
  advanceTime(3 * TIME_ONE_DAY_SEC + TIME_ONE_DAY_SEC - 1);
  expect(findOffer(DATED_OFFER_ID)?.ExpireTime).toBe(first);
  advanceTime(1);
  expect(findOffer(DATED_OFFER_ID)?.ExpireTime).toBe(first + 4 * TIME_ONE_DAY_SEC);
  getOrCreateStack(player.record, TOKEN_COIN_ID).Count = 1000;
  expect(
    sendRequest(player, "GameTokenBuyProduct", { ProductId: findOffer(DATED_OFFER_ID)?.ProductId }).Code,
  ).toBe(Code.Ok);
  advanceTime(9 * TIME_ONE_DAY_SEC);
  expect(findOffer(DATED_OFFER_ID)?.ExpireTime).toBe(first + 4 * TIME_ONE_DAY_SEC);
});

it.each([
  [79, false],
  [80, true],
  [160, false],
])("offers the missing fragments to a player with %i of 160: %s", (count, isOffered) => {
  getOrCreateStack(player.record, 11062003).Count = count;
  setProgress(FIRST_STAGE_ID);
  expect(findOffer(FRAGMENTS_OFFER_ID) !== undefined).toBe(isOffered);
});

it("offers tools when the player gains one, but not for those that the mine starts with", () => {
  setProgress(FIRST_STAGE_ID);
  sendRequest(player, "MineOpen", {});
  settle(player);
  expect(findOffer(TOOLS_OFFER_ID)).toBeUndefined();
  getOrCreateStack(player.record, PICKAXE_ID).Count++;
  settle(player);
  expect(findOffer(TOOLS_OFFER_ID)).toBeDefined();
});
