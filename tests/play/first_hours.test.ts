import { expect, it } from "vitest";
import { AppConst } from "#scripts/protocol/app_const";
import { BaseLog } from "#scripts/protocol/base_log";
import { seedRandom } from "#server/game/random";
import { PlayedDays } from "./played_days";

/** `DAYS=14 npx vitest run tests/play/first_hours.test.ts` prints how far the player gets. */
const DAYS = Number(process.env.DAYS ?? 2);

const { DungeonTypeBossRushId, DungeonTypeCoinId, DungeonTypeRemainsId, DungeonTypeLampId } = AppConst;
const CLIENT_DUNGEONS = [DungeonTypeBossRushId, DungeonTypeCoinId, DungeonTypeRemainsId];
const OTHER_FIGHTS = [DungeonTypeLampId, AppConst.WestJourneyId, AppConst.DungeonMountId];
/** A fight that was shorter than this was won with one hit. */
const ONE_HIT_SECONDS = 4;
/** A fight that was longer than this was close. */
const CLOSE_FIGHT_SECONDS = 20;

it("a player who never pays advances as expected, and finds dungeons of the right difficulty", {
  timeout: 900_000,
}, () => {
  BaseLog.enableLog(false);
  seedRandom(7);
  const days = new PlayedDays();
  const levels: number[] = [];
  const fights: number[][] = [];
  for (let day = 1; day <= DAYS; day++) {
    const dungeons = days.play(CLIENT_DUNGEONS);
    levels.push(days.player.level);
    // The first dungeon levels are made for players after a quarter of an hour, so leave them out.
    fights.push(dungeons.flatMap((dungeon) => dungeon.fights.slice(day === 1 ? 1 : 0)));
    const won = dungeons.map(({ level }) => level);
    if (process.env.DAYS)
      console.log(
        "|",
        [day, levels.at(-1), ...won, ...days.getReachedLevels(OTHER_FIGHTS), days.runRace()].join(" | "),
        "|",
      );
    days.skipToNextDay();
  }
  days.close();

  expect(Math.abs(levels[0] - 38)).toBeLessThan(5);
  // Luck in the dungeons makes a difference of ten levels.
  expect(Math.abs(levels[1] - 88)).toBeLessThan(14);
  for (const [day, seconds] of fights.slice(0, 2).entries())
    expect(Math.min(...seconds), `the shortest fight on day ${day + 1}`).toBeGreaterThan(ONE_HIT_SECONDS);
  // Only check the second day, because the first summoned hero makes the few fights of the first day easier.
  expect(Math.max(...fights[1]), "the longest fight on day 2").toBeGreaterThan(CLOSE_FIGHT_SECONDS);
});
