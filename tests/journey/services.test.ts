import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { getFloorRewards } from "#scripts/game_data/rules/journey_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem, getOrCreateStack } from "#server/game/bag";
import { getNowInSeconds } from "#server/game/days";
import { setLineup } from "#server/game/fights/lineups";
import { handlers as trialHandlers } from "#server/game/fights/mount_trial";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { JOURNEY_TICKET_ID, MOUNT_FEED_ID, TRIAL_TICKET_ID } from "../support/items";

const { WestJourney: JOURNEY, MountType: MOUNT_TRIAL } = AppConst;
const HERO_ID = 19010001;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock();
  player = createNewPlayer();
  player.record.MaxProgress = 220604115;
  player.record.UgcManager.serverOpenTime = 0;
  settle(player);
  for (const kind of [JOURNEY, MOUNT_TRIAL]) setLineup(player.record, kind, [HERO_ID]);
  player.record.DungeonMgr.Records.add(MOUNT_TRIAL, 2);
});
afterEach(() => clock.restore());

const [JOURNEY_MESSAGE, TRIAL_MESSAGE] = ["WestJourneyFightResult", "MountJourneyFightResult"] as const;

it.each([
  [
    "a new player",
    JOURNEY_MESSAGE,
    Code.Locked,
    ({ record }: Player) => Object.assign(record, { MaxProgress: 220101011 }),
  ],
  [
    "no ticket",
    JOURNEY_MESSAGE,
    Code.TooFewItems,
    ({ record }: Player) => Object.assign(getOrCreateStack(record, JOURNEY_TICKET_ID), { Count: 0 }),
  ],
  [
    "no captain",
    JOURNEY_MESSAGE,
    Code.IllegalParameter,
    ({ record }: Player) => setLineup(record, JOURNEY, [0, HERO_ID]),
  ],
  [
    "no floor left",
    JOURNEY_MESSAGE,
    Code.HighestLevel,
    ({ record }: Player) => record.DungeonMgr.Records.add(JOURNEY, 154),
  ],
  [
    "no key",
    TRIAL_MESSAGE,
    Code.TooFewItems,
    ({ record }: Player) => Object.assign(getOrCreateStack(record, TRIAL_TICKET_ID), { Count: 0 }),
  ],
  [
    "a locked level",
    TRIAL_MESSAGE,
    Code.IllegalParameter,
    ({ record }: Player) => record.DungeonMgr.Records.add(MOUNT_TRIAL, 1),
  ],
])("refuses the fight and keeps the tickets: %s", (_name, message, code, prepare) => {
  prepare(player);
  const tickets = countItem(player.record, JOURNEY_TICKET_ID) + countItem(player.record, TRIAL_TICKET_ID);
  expect(sendRequest(player, message, { DungeonMountLevel: 2 }).Code).toBe(code);
  expect(countItem(player.record, JOURNEY_TICKET_ID) + countItem(player.record, TRIAL_TICKET_ID)).toBe(
    tickets,
  );
});

it("a lost fight costs a ticket and changes nothing else", () => {
  const { record } = player;
  const before = countItem(record, JOURNEY_TICKET_ID);
  const { FightResult, FightInfo } = sendRequest(player, JOURNEY_MESSAGE);
  expect(FightResult).toBe(2);
  expect(FightInfo.length).toBe(1);
  expect(FightInfo[0][2].length).toBeGreaterThan(0);
  expect(countItem(record, JOURNEY_TICKET_ID)).toEqual(before - 1);
  expect(record.DungeonMgr.Records.get(JOURNEY)).toBe(1);
});

it("restarts from the first floor after three weeks, with half the reward for floors won before", () => {
  const { timeManger, DungeonMgr } = player.record;
  DungeonMgr.Records.add(JOURNEY, 9);
  const start = timeManger.westJourneyTime;
  clock.advance(20 * TIME_ONE_DAY_MSEC);
  settle(player);
  expect(timeManger.westJourneyTime).toBe(start);
  clock.advance(TIME_ONE_DAY_MSEC);
  settle(player);
  expect(timeManger.westJourneyTime - start).toEqual(21 * TIME_ONE_DAY_SEC);
  expect(DungeonMgr.Records.get(JOURNEY)).toBe(1);
  expect(DungeonMgr.MaxRecords.get(JOURNEY)).toBe(8);
  // The journey is already open for a client whose clock is some seconds behind.
  expect(timeManger.westJourneyTime).toBeLessThan(getNowInSeconds() - 5);

  const floor = { DNTGReward: "11011001:101,11142026:1" };
  expect([8, 9].map((ID) => getFloorRewards({ ...floor, ID }, 8))).toEqual([
    [{ itemId: 11011001, count: 50 }],
    [
      { itemId: 11011001, count: 101 },
      { itemId: 11142026, count: 1 },
    ],
  ]);
});

it("gives the same reward for a sweep of a trial level as for a repeated win", () => {
  const { record } = player;
  record.PrivilegeMgr.add(3, Object.assign(new GameEntity.PrivilegeItem(), { ExpirtionTime: -1 }));
  settle(player);
  const sweep = () => sendRequest(player, "DungeonSweep", { Id: MOUNT_TRIAL, Level: 5, SweepCount: 1 });
  expect(sweep().Code).toBe(Code.IllegalParameter);
  record.DungeonMgr.MaxRecords.add(MOUNT_TRIAL, 5);
  expect(sweep()).toMatchObject({ Code: Code.Ok, Update: { [MOUNT_FEED_ID]: 5 } });
  expect(countItem(record, TRIAL_TICKET_ID)).toBe(0);
});

it("rewards the first win on a trial level once, whichever levels were won in between", () => {
  const { record } = player;
  for (const prop of [record.AttackProp, record.HpProp]) prop.BaseVal = 1e30;
  getOrCreateStack(record, TRIAL_TICKET_ID).Count = 9;
  const winAndCountFeed = (DungeonMountLevel: number) => {
    const before = countItem(record, MOUNT_FEED_ID);
    // Don't use `sendRequest`, because it settles the player, which resets the strength set above.
    trialHandlers[TRIAL_MESSAGE]?.(player, { DungeonMountLevel }, []);
    return countItem(record, MOUNT_FEED_ID) - before;
  };
  expect([2, 1, 2].map(winAndCountFeed)).toEqual([10, 5, 5]);
});
