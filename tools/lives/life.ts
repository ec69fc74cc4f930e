import { appendFileSync, copyFileSync, mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { clock, fakeClock } from "#engine/clock";
import { BaseLog } from "#scripts/protocol/base_log";
import { seedChance } from "#server/game/chance";
import { createPlayer } from "#server/game/newcomer";
import { Players } from "#server/game/players";
import { Fighter } from "./fights";
import { measure } from "./growth";
import { Habits } from "./habits";
import { placesOf } from "./places";
import { Resident } from "./resident";

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Where a life begins: in the morning, as far as the services' tables reach back. */
const BIRTH = Date.parse("2026-12-24T09:00:00Z");
export const USER = 1001;

/** How somebody plays. */
interface Way {
  /** On the main line in a visit, in seconds. */
  road: number;
  /** Days on which he does not come at all. */
  isAway(day: number): boolean;
}

/** Half an hour a day and all that there is; ten minutes, shorter ones at night, with days off. */
export const ways: Record<string, Way> = {
  keen: { road: 900, isAway: () => false },
  casual: { road: 300, isAway: (day) => day % 5 === 4 || day % 17 === 0 },
};

/** Whoever wants to enter the game finds the services' folder as it was on these days, and on the last one. */
const isKept = (day: number) => day % 7 === 0;

const home = join(import.meta.dirname, "../../.cache/lives");
/** Where a life has left its diary, a line for each day. */
export const diaryOf = (who: string) => join(home, who, "diary.jsonl");
/** Where it has left the services' folder of a day. */
export const folderOf = (who: string, day: number) => join(home, who, `day${day}`);

/** Lives so many days, two visits each. */
export function live(who: string, days: number) {
  const way = ways[who];
  const folder = join(home, who);
  const file = join(folder, "players.msgpack");
  mkdirSync(folder, { recursive: true });
  rmSync(file, { force: true });
  rmSync(diaryOf(who), { force: true });
  BaseLog.enableLog(false);
  seedChance(7);
  const time = fakeClock(BIRTH);
  const players = new Players(file);
  const resident = new Resident(createPlayer(players, USER));
  const habits = new Habits(resident, new Fighter(resident, time.advance));
  for (let day = 1; day <= days; day++) {
    const dawn = BIRTH + (day - 1) * DAY;
    for (const hour of [0, 11]) {
      time.advance(Math.max(0, dawn + hour * HOUR - clock.now()));
      if (!way.isAway(day)) habits.visit(way.road, day <= 3 ? 6 : 2, who !== "keen" && hour > 0);
    }
    const line = {
      day,
      ...measure(resident.record),
      places: placesOf(resident),
      duels: { ...habits.duels },
      gains: resident.gains,
    };
    resident.gains = {};
    appendFileSync(diaryOf(who), `${JSON.stringify(line)}\n`);
    if (isKept(day) || day === days) keep(players, file, folderOf(who, day));
  }
  time.restore();
}

function keep(players: Players, file: string, folder: string) {
  for (const player of players.all()) players.saveSoon(player);
  players.saveSharedSoon();
  players.save();
  mkdirSync(folder, { recursive: true });
  copyFileSync(file, join(folder, "players.msgpack"));
  writeFileSync(join(folder, "now"), String(clock.now()));
}
