import { appendFileSync, copyFileSync, mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { clock, fakeClock } from "#engine/clock";
import { BaseLog } from "#scripts/protocol/base_log";
import { Accounts } from "#server/accounts";
import { seedChance } from "#server/game/chance";
import { GameService } from "#server/game/game_service";
import { createPlayer } from "#server/game/newcomer";
import { Players } from "#server/game/players";
import { creditPurchases } from "#server/game/shop/purchases";
import { loaded } from "#server/game/tables";
import { Fighter } from "./fights";
import { measure } from "./growth";
import { Habits } from "./habits";
import { placesOf } from "./places";
import { Resident } from "./resident";

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** In days, and the day of it on which wages come. */
const [MONTH, PAYDAY] = [30, 8];
/** Where a life begins: in the morning, as far as the services' tables reach back. */
const BIRTH = Date.parse("2026-12-24T09:00:00Z");
export const USER = 1001;
const NEIGHBOUR = 1002;

/** How somebody plays. */
interface Way {
  /** On the main line in a visit, in seconds. */
  road: number;
  /** Days on which he does not come at all. */
  isAway?(day: number): boolean;
  /** At night he does not stay for everything. */
  isBrief?: boolean;
  /** Once a month he buys whatever costs no more dollars than this. */
  purse?: number;
  /** For so many days somebody keen has lived in this world when he comes. */
  worldBefore?: number;
}

/** Half an hour a day and all that there is; ten minutes, shorter ones at night, with days off. */
export const ways: Record<string, Way> = {
  keen: { road: 900 },
  casual: { road: 300, isAway: (day) => day % 5 === 4 || day % 17 === 0, isBrief: true },
  payer: { road: 900, purse: 3 },
  latecomer: { road: 900, worldBefore: 60 },
};

/** Whoever wants to enter the game finds the services' folder as it was on these days, and on the last one. */
const isKept = (day: number) => day % 7 === 0;

const home = join(import.meta.dirname, "../../.cache/lives");
/** Where a life has left its diary, a line for each day. */
export const diaryOf = (who: string) => join(home, who, "diary.jsonl");
/** Where it has left the services' folder of a day. */
export const folderOf = (who: string, day: number) => join(home, who, `day${day}`);

/** Somebody who comes twice a day from now on. */
class Life {
  readonly resident: Resident;
  readonly habits: Habits;
  private visits = 0;

  constructor(
    private readonly service: GameService,
    id: number,
    private readonly way: Way,
    wait: (milliseconds: number) => void,
  ) {
    this.resident = new Resident(createPlayer(service.players, id));
    this.habits = new Habits(this.resident, new Fighter(this.resident, wait));
  }

  visit() {
    const { way } = this;
    const isNight = this.visits % 2 === 1;
    const day = 1 + (this.visits++ >> 1);
    if (way.isAway?.(day)) return;
    if (!isNight && day % MONTH === PAYDAY) this.resident.during("purchases", () => this.buy());
    this.habits.visit(way.road, day <= 3 ? 6 : 2, way.isBrief && isNight);
  }

  private buy() {
    const { purse = 0 } = this.way;
    const credit = creditPurchases(this.service);
    for (const { productId, us_price } of loaded.ProductsConfigData ?? [])
      if (us_price <= purse)
        credit({ userId: this.resident.player.id, product: productId, extraProduct: "" });
  }
}

/** Lives so many days, two visits each. */
export function live(who: string, days: number) {
  const way = ways[who];
  const { worldBefore = 0 } = way;
  const folder = join(home, who);
  const file = join(folder, "players.msgpack");
  mkdirSync(folder, { recursive: true });
  rmSync(file, { force: true });
  rmSync(diaryOf(who), { force: true });
  BaseLog.enableLog(false);
  seedChance(7);
  const time = fakeClock(BIRTH);
  const players = new Players(file);
  const service = new GameService(new Accounts(join(folder, "accounts.json")), players);
  const settleIn = (id: number, how: Way) => new Life(service, id, how, time.advance);
  const neighbours = worldBefore > 0 ? [settleIn(NEIGHBOUR, ways.keen)] : [];
  const spendDay = (dawn: number, lives: readonly Life[]) => {
    for (const hour of [0, 11]) {
      time.advance(Math.max(0, dawn + hour * HOUR - clock.now()));
      for (const life of lives) life.visit();
    }
  };
  for (let day = 0; day < worldBefore; day++) spendDay(BIRTH + day * DAY, neighbours);
  const birth = BIRTH + worldBefore * DAY;
  time.advance(Math.max(0, birth - clock.now()));
  const life = settleIn(USER, way);
  const { resident, habits } = life;
  for (let day = 1; day <= days; day++) {
    spendDay(birth + (day - 1) * DAY, [...neighbours, life]);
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
  service.close();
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
