import { afterEach, beforeEach, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { stackOf } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { settle } from "#server/game/shop/limited_gifts";
import { ask, newcomer } from "../server/game/newcomer";

const [STAGE, DATED, FRAGMENTS, TOOLS] = [2, 9, 15, 32];
const PICKAXE = 11070001;
const FIRST_STAGE = 220102105;
const TOKEN_COIN = 11011007;

let player: Player;
let time: ReturnType<typeof fakeClock>;
beforeEach(() => {
  time = fakeClock(Date.parse("2026-12-20T12:00:00"));
  player = newcomer();
});
afterEach(() => time.restore());

const offer = (id: number) => player.record.TimeLimitMgr.get(id);

function reach(stage: number) {
  player.record.MaxProgress = stage;
  settle(player);
}

function pass(seconds: number) {
  time.advance(seconds * 1000);
  settle(player);
}

it("makes an offer when a stage is reached, once, and none before the first", () => {
  reach(FIRST_STAGE - 1);
  expect(player.record.TimeLimitMgr.size).toBe(0);
  reach(FIRST_STAGE);
  const end = offer(STAGE)?.ExpireTime;
  expect(end).toBe(Date.parse("2026-12-20T14:00:00") / 1000);
  pass(5 * TIME_ONE_DAY_SEC);
  expect(offer(STAGE)?.ExpireTime).toBe(end);
});

it("repeats a dated offer a day after it ran out, until it is bought", () => {
  reach(FIRST_STAGE);
  const first = offer(DATED)?.ExpireTime ?? 0;
  pass(3 * TIME_ONE_DAY_SEC + TIME_ONE_DAY_SEC - 1);
  expect(offer(DATED)?.ExpireTime).toBe(first);
  pass(1);
  expect(offer(DATED)?.ExpireTime).toBe(first + 4 * TIME_ONE_DAY_SEC);
  stackOf(player.record, TOKEN_COIN).Count = 1000;
  expect(ask(player, "GameTokenBuyProduct", { ProductId: offer(DATED)?.ProductId }).Code).toBe(0);
  pass(9 * TIME_ONE_DAY_SEC);
  expect(offer(DATED)?.ExpireTime).toBe(first + 4 * TIME_ONE_DAY_SEC);
});

it.each([
  [79, false],
  [80, true],
  [160, false],
])("offers the rest to whoever has %i of 160 fragments: %s", (count, isOffered) => {
  stackOf(player.record, 11062003).Count = count;
  reach(FIRST_STAGE);
  expect(offer(FRAGMENTS) !== undefined).toBe(isOffered);
});

it("offers tools to whoever gathers them, not with the first ones in the mine", () => {
  reach(FIRST_STAGE);
  ask(player, "MineOpen", {});
  settle(player);
  expect(offer(TOOLS)).toBeUndefined();
  stackOf(player.record, PICKAXE).Count++;
  settle(player);
  expect(offer(TOOLS)).toBeDefined();
});
