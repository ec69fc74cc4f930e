import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { give } from "#server/game/bag";
import { handlers } from "#server/game/draws/gloop_draws";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code, RequestError } from "#server/game/request_error";
import { tables } from "#server/game/tables";
import { createNewPlayer } from "../server/game/new_player";
import { HERO_TICKET_ID, VIP_EXPERIENCE_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const LEGEND_TICKET_ID = 11014003;
const LEGEND_ID = 11061039;
/** Quest that counts the draws in a player's first week. */
const WEEK_QUEST_ID = 51074002;

type Reward = [itemId: number, count: number];

let player: Player;
beforeEach(() => {
  seedRandom(3);
  player = createNewPlayer();
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  return () => {
    seedRandom();
    vi.restoreAllMocks();
  };
});

function call(name: keyof typeof handlers, claims: object): { Code: number; Rewards: Reward[] } {
  try {
    const response = (handlers[name] as (player: Player, claims: object) => object)(player, claims);
    return { Code: Code.Ok, Rewards: [], ...response };
  } catch (error) {
    if (error instanceof RequestError) return { Code: error.code, Rewards: [] };
    throw error;
  }
}

const countTickets = (itemId: number) => player.record.BagManager.get(itemId)?.Count;
const isGloop = ([itemId]: Reward) => {
  const item = tables.ItemConfigData.getItemInfo(itemId);
  return item?.itemType === ItemType.Hero && item.itemDetailType === 1;
};

it("grants one free draw per day, and takes tickets for all others", () => {
  expect(call("RoleDraw", { DrawCount: 1 }).Rewards).toHaveLength(1);
  expect([1, 10, 3, "x"].map((DrawCount) => call("RoleDraw", { DrawCount }).Code)).toEqual([
    Code.TooFewItems,
    Code.TooFewItems,
    Code.IllegalParameter,
    Code.IllegalParameter,
  ]);
  give(player.record, [{ itemId: HERO_TICKET_ID, count: 11 }]);
  expect(call("RoleDraw", { DrawCount: 10 }).Code).toBe(Code.Ok);
  expect(countTickets(HERO_TICKET_ID)).toBe(1);
  expect(player.record.GameSimpleTaskManager.get(WEEK_QUEST_ID)?.count, "the quest counts every draw").toBe(
    11,
  );

  const now = clock.now();
  vi.spyOn(clock, "now").mockReturnValue(now + 24 * 3_600_000);
  expect(call("RoleDraw", { DrawCount: 1 }).Code).toBe(Code.Ok);
  expect(countTickets(HERO_TICKET_ID)).toBe(1);
  player.record.MaxProgress = 0;
  expect(call("RoleDraw", { DrawCount: 1 }).Code).toBe(Code.Locked);
});

it("grants a gloop with every ten draws, and a rare one within the first nineteen", () => {
  give(player.record, [{ itemId: HERO_TICKET_ID, count: 400 }]);
  player.record.RoleDrawManager.NextFreeTime = 2 ** 31 - 1;
  const rounds = Array.from({ length: 40 }, () => call("RoleDraw", { DrawCount: 10 }).Rewards);
  for (const rewards of rounds) expect(rewards.some(isGloop)).toBe(true);
  const getBestQuality = (rewards: Reward[]) =>
    Math.max(...rewards.filter(isGloop).map(([id]) => tables.ItemConfigData.getItemQuality(id) ?? 0));
  expect(getBestQuality(rounds.slice(0, 2).flat())).toBe(6);
  expect(
    rounds.filter((rewards) => getBestQuality(rewards) === 6).length,
    "rounds with a top gloop",
  ).toBeLessThan(20);
});

it("grants new players a second gloop with their first ten draws, not the one that they already have", () => {
  for (let attempt = 0; attempt < 30; attempt++) {
    player = createNewPlayer();
    const { record } = player;
    record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
    give(record, [{ itemId: HERO_TICKET_ID, count: 10 }]);
    call("RoleDraw", { DrawCount: 10 });
    expect(record.GloopManager.size).toBeGreaterThan(1);
  }
});

it("draws legends only for players who have chosen one", () => {
  const draw = () => call("LegendBlopDraw", { DrawCount: 10 });
  // The legend draw requires VIP level 13.
  expect(call("LegendBlopDrawChoose", { ItemId: LEGEND_ID }).Code).toBe(Code.Locked);
  give(player.record, [
    { itemId: LEGEND_TICKET_ID, count: 20 },
    { itemId: VIP_EXPERIENCE_ID, count: 10_000_000 },
  ]);
  expect(draw().Code).toBe(Code.IllegalParameter);
  expect(call("LegendBlopDrawChoose", { ItemId: 11061001 }).Code).toBe(Code.IllegalParameter);
  expect(call("LegendBlopDrawChoose", { ItemId: LEGEND_ID }).Code).toBe(Code.Ok);
  expect(draw().Code).toBe(Code.Ok);

  const legendRecord = player.record.LegendGloopDrawManager;
  // The chosen legend is guaranteed with draw 9999 at the latest.
  legendRecord.ChooseGuaranteeCount = 9989;
  expect(draw().Rewards.at(-1)).toEqual([LEGEND_ID, 1]);
  expect(countTickets(LEGEND_TICKET_ID)).toBe(0);
  expect(legendRecord.ChooseGuaranteeCount).toBe(0);
  expect(player.record.GameSimpleTaskManager.get(WEEK_QUEST_ID)?.count, "the quest counts every draw").toBe(
    20,
  );
});
