import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { stages } from "#server/game/tables";
import { createFightCheck } from "./fights";
import { createNewPlayer, sendRequest } from "./new_player";

/** Quest of the seven-day event that counts victories over bosses. */
const BOSS_QUEST_ID = 51007007;

let clock: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  clock = installFakeClock();
});
afterEach(() => clock.restore());

const fight = (player: Player, won = true, options = {}) => {
  clock.advance(10_000);
  return sendRequest(player, "FightDataCheck", {}, createFightCheck(player.record.CurProgress, won, options));
};
const raiseStrength = (player: Player) => {
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = 500;
  settle(player);
};
const getProgress = ({ record }: Player) => [record.CurProgress, record.CurProgressLoop, record.MaxProgress];

it("the main line leads past the boss, but after a defeat repeats the earlier stages until the player calls the boss", () => {
  const player = createNewPlayer();
  const bossQuest = Object.assign(new GameEntity.GameSimpleTask(), { ID: BOSS_QUEST_ID });
  player.record.GameSimpleTaskManager.add(BOSS_QUEST_ID, bossQuest);
  const path = [];
  for (const won of [true, true, true, true, true, true, false, true, true, true, true]) {
    fight(player, won);
    path.push(getProgress(player));
  }
  expect(path).toEqual([
    [220101012, 0, 220101012],
    [220101013, 0, 220101013],
    [220101014, 0, 220101014],
    [220101015, 0, 220101015],
    [220101021, 0, 220101021],
    [220101022, 0, 220101022],
    [220101021, 1, 220101022],
    [220101022, 1, 220101022],
    [220101023, 1, 220101023],
    [220101024, 1, 220101024],
    [220101021, 1, 220101024],
  ]);
  expect(bossQuest.count).toBe(1);
  sendRequest(player, "FightEnterBossFight", {}, [0, 220101021]);
  expect(getProgress(player)).toEqual([220101025, 0, 220101025]);
  sendRequest(player, "FightEnterBossFight", {}, [0, 220101025]);
  expect(getProgress(player)).toEqual([220101025, 0, 220101025]);
});

it("refuses victories over far too strong bosses, and accepts them when the player has grown", () => {
  const player = createNewPlayer();
  const { record } = player;
  const claimVictories = () => {
    for (let fights = 0; fights < 60; fights++) {
      fight(player);
      sendRequest(player, "FightEnterBossFight", {}, [0, record.CurProgress]);
    }
  };
  claimVictories();
  const furthest = record.MaxProgress;
  expect(furthest).toBeLessThanOrEqual(220101045);
  expect(stages.getField(furthest, "BossFieldID"), "the next stage is a boss").toBe(-1);
  fight(player);
  expect(getProgress(player)).toEqual([furthest - 4, 1, furthest]);
  raiseStrength(player);
  claimVictories();
  expect(record.MaxProgress).toBeGreaterThan(220101101);
});

it.each([
  ["never had a blessing", 0, false],
  ["had one in a fight that is reported late", 1, true],
])("judges a victory over a boss by the strength of a player who %s", (_who, ExpireTime, isBelieved) => {
  const player = createNewPlayer();
  const { record } = player;
  for (const blessing of record.BlessMgr.CurrBless.values())
    Object.assign(blessing, { Level: 30, ExpireTime });
  raiseStrength(player);
  record.CurProgress = record.MaxProgress = 220102095;
  fight(player);
  expect(record.MaxProgress > 220102095).toBe(isBelieved);
});

it("accepts only possible numbers of coins, kills, fights and stages", () => {
  const player = createNewPlayer();
  const { record } = player;
  const seed = record.RandomSeed;
  fight(player, true, { kills: 1000, coins: 1e12 });
  // Each second pays at most 190 coins, a boss's reward at this stage. The first report covers five seconds,
  // and the next one the ten seconds since then.
  expect(record.BagManager.get(11011002)?.Count).toBe(5 * 190);
  expect(record.GameSimpleTaskManager.get(51001002)?.count).toBe(2);
  expect(record.RandomSeed).not.toBe(seed);

  fight(player, true, { coins: 1e12 });
  expect(record.BagManager.get(11011002)?.Count).toBe((5 + 10) * 190);
  sendRequest(player, "FightDataCheck", {}, createFightCheck(220701105));
  expect(getProgress(player)).toEqual([220101013, 0, 220101013]);
  expect(sendRequest(player, "FightDataCheck", {}, createFightCheck(1))).toEqual({
    Code: Code.IllegalParameter,
  });

  const flood = Array.from({ length: 50 }, () =>
    sendRequest(player, "FightDataCheck", {}, createFightCheck(220101011, true, { coins: 1e12 })),
  );
  // At most ten seconds count, which are enough for twenty fights, and two were used already.
  expect(flood.filter(({ Code }) => Code === 0)).toHaveLength(18);
  expect(record.BagManager.get(11011002)?.Count).toBe((5 + 10) * 190);
});

it("accepts victories soon after a clock that was ahead has been corrected", () => {
  const player = createNewPlayer();
  const HOUR_MS = 3_600_000;
  clock.shiftWallClock(HOUR_MS);
  fight(player);
  clock.shiftWallClock(-HOUR_MS);
  fight(player);
  expect(fight(player).Code).toBe(Code.Ok);
});

it("mails the gift of certain stages when the player passes them, each once", () => {
  const player = createNewPlayer();
  const getMailIds = () => player.record.MailMgr.Mails.values().map((mail) => mail.ConfId);
  expect(getMailIds()).toEqual([1]);
  player.record.CurProgress = 220101105;
  player.record.MaxProgress = 220101105;
  raiseStrength(player);
  fight(player);
  expect(getMailIds()).toEqual([1, 101]);
  fight(player);
  expect(getMailIds()).toEqual([1, 101]);
});
