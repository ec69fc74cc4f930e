import { appendFileSync, mkdirSync, rmSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { setImmediate } from "node:timers/promises";
import { clock, installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { BaseLog } from "#scripts/protocol/base_log";
import { Accounts } from "#server/accounts";
import { GameService } from "#server/game/game_service";
import { createPlayer } from "#server/game/new_player";
import { Players } from "#server/game/players";
import { seedRandom } from "#server/game/random";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { Store } from "#server/store";
import { AutoPlayer } from "./auto_player";
import type { DifficultyCurve } from "./curve";
import { Fighter } from "./fights";
import { getDiaryPath, getSavedFolder, joiners, playerIds, worldAgeAtJoin, worldNumber } from "./folders";
import { measureGrowth } from "./growth";
import { Habits } from "./play_habits";
import { Budget } from "./purchases";
import { getRanks } from "./ranks";

/**
 * Start of this simulated world. World 0 begins as early as the server's tables allow, each further one a day
 * later.
 */
const WORLD_START_MS = Date.parse("2026-12-24T09:00:00Z") + worldNumber * TIME_ONE_DAY_MSEC;
/** Times of the daily visits, in hours after 9:00 UTC. */
const VISIT_HOURS = [0, 11];
/** Number of guests who visit once, one on each of the first days. */
const GUEST_COUNT = 30;
const FIRST_GUEST_ID = 2001;

/** Habits of a simulated player. */
interface PlayStyle {
  /** Seconds on the main line per visit. */
  mainLineSeconds: number;
  /** Whether the player skips a day. */
  isAway?(day: number): boolean;
  /** Whether the player leaves out ads in the evening. */
  skipsEveningAds?: boolean;
  /** Dollars per month. */
  monthlyDollars?: number;
}

/** Keen players spend half an hour a day and do everything, casual ones ten minutes, with days off. */
const playStyles: Record<string, PlayStyle> = {
  keen: { mainLineSeconds: 900 },
  casual: { mainLineSeconds: 300, isAway: (day) => day % 5 === 4 || day % 17 === 0, skipsEveningAds: true },
  payer: { mainLineSeconds: 900, monthlyDollars: 70 },
  latecomer: { mainLineSeconds: 900 },
  whale: { mainLineSeconds: 900, monthlyDollars: Number.POSITIVE_INFINITY },
  ...Object.fromEntries(
    joiners.map((name) => [name, { mainLineSeconds: 900, isAway: (day: number) => day > 30 }]),
  ),
};
const guestStyle: PlayStyle = { mainLineSeconds: 600, isAway: (day) => day > 1 };

/**
 * Whether the server's folder is saved on this day, so that the game can be continued from there. The last
 * day is always saved.
 */
const isSavedDay = (day: number) => day % 7 === 0;

/** A simulated player, with their habits and their diary. */
class SimulatedLife {
  readonly autoPlayer: AutoPlayer;
  readonly fighter: Fighter;
  private readonly habits: Habits;

  constructor(
    service: GameService,
    id: number,
    private readonly playStyle: PlayStyle,
    wait: (milliseconds: number) => void,
    curve?: DifficultyCurve,
  ) {
    this.autoPlayer = new AutoPlayer(createPlayer(service.players, id));
    this.fighter = new Fighter(this.autoPlayer, wait);
    const budget = playStyle.monthlyDollars
      ? new Budget(this.autoPlayer, playStyle.monthlyDollars, createCreditPurchase(service))
      : undefined;
    const getDay = () => 1 + (clock.now() - WORLD_START_MS) / TIME_ONE_DAY_MSEC;
    const updateCurve = () => curve?.openDueLevels(this.autoPlayer.record, getDay());
    this.habits = new Habits(this.autoPlayer, this.fighter, budget, updateCurve);
  }

  visit(isNight: boolean) {
    const { mainLineSeconds, isAway, skipsEveningAds = false } = this.playStyle;
    const { day } = this.autoPlayer;
    if (!isAway?.(day)) this.habits.visit(mainLineSeconds, day <= 3 ? 6 : 2, skipsEveningAds && isNight);
  }

  /** Ends the day, and returns its page for the diary. */
  endDay() {
    const { autoPlayer, fighter } = this;
    const { day, record, gains } = autoPlayer;
    autoPlayer.gains = {};
    const remainingItems = record.BagManager.values().map(({ ItemId, Count }) => [ItemId, Count]);
    return {
      day,
      ...measureGrowth(record),
      places: getRanks(autoPlayer),
      duels: { ...fighter.duels },
      reports: fighter.client.longestReports,
      gains,
      left: Object.fromEntries(remainingItems),
      quests: Object.fromEntries(record.GameSimpleTaskManager.values().map(({ ID, count }) => [ID, count])),
    };
  }
}

/**
 * Simulates players for some days in one world, with two visits a day, among guests who never return. Returns
 * the names of the players who have joined. Adjusts `curve` to the growth of the keen player.
 */
export async function simulateDays(names: readonly string[], days: number, curve?: DifficultyCurve) {
  BaseLog.enableLog(false);
  seedRandom(7 + worldNumber);
  const time = installFakeClock(WORLD_START_MS);
  const store = new Store();
  const players = new Players(store);
  const service = new GameService(new Accounts(store), players);
  const lives = new Map<string, SimulatedLife>();
  const waitUntil = (day: number, hour: number) =>
    time.advance(
      Math.max(0, WORLD_START_MS + day * TIME_ONE_DAY_MSEC + hour * TIME_ONE_HOUR_MSEC - clock.now()),
    );
  for (let day = 0; day < days; day++) {
    // Players join in the morning. If they joined the evening before, they would miss their first day.
    waitUntil(day, VISIT_HOURS[0]);
    for (const name of names) {
      if (day !== (worldAgeAtJoin[name] ?? 0)) continue;
      rmSync(getDiaryPath(name), { force: true });
      const ownCurve = name === "keen" ? curve : undefined;
      lives.set(name, new SimulatedLife(service, playerIds[name], playStyles[name], time.advance, ownCurve));
    }
    for (const hour of VISIT_HOURS) {
      waitUntil(day, hour);
      for (const life of lives.values()) life.visit(hour > 0);
    }
    if (day < GUEST_COUNT)
      new SimulatedLife(service, FIRST_GUEST_ID + day, guestStyle, time.advance).visit(true);
    const isLast = day === days - 1;
    for (const [name, life] of lives) {
      const diaryPage = life.endDay();
      const folder = getSavedFolder(name, diaryPage.day);
      if (isSavedDay(diaryPage.day) || isLast) saveWorld(players, folder);
      else mkdirSync(dirname(folder), { recursive: true });
      appendFileSync(getDiaryPath(name), `${JSON.stringify(diaryPage)}\n`);
    }
    // Let the event loop continue, because targets of a WeakRef stay in memory until its current turn ends.
    await setImmediate();
    process.stderr.write(`\rday ${day + 1} of ${days}${isLast ? "\n" : ""}`);
  }
  service.close();
  time.restore();
  if (lives.size === 0)
    throw new Error(
      `${names[0]} joins the world on day ${worldAgeAtJoin[names[0]] + 1}. Simulate at least that many days.`,
    );
  return [...lives.keys()];
}

function saveWorld(players: Players, folder: string) {
  players.commit();
  players.store.copyTo(folder);
  writeFileSync(`${folder}/now`, String(clock.now()));
}
