import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGCity, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { encodeImage } from "#scripts/entity/image_codec";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { mondayMidnight } from "#server/game/days";
import { isInhabitant, peopleOf } from "#server/game/inhabitants/people";
import type { Players } from "#server/game/players";
import { partiesFor } from "./parties";
import { startOf } from "./settings";
import { War } from "./war";
import { WarFights } from "./war_fights";
import { resultsOf, sendPrizes } from "./war_results";
import { WarRobots } from "./war_robots";
import { newWar, warRules } from "./war_setup";

/** Times are in milliseconds. */
interface GuildWarBook {
  /** When players signed up last, by id. */
  signUps: Record<number, number>;
  /** How many wars there have been, this one included. */
  count: number;
  /** The war of this week, or the last one. */
  times?: { start: number; brawl: number; end: number };
  /** The map while the war lasts, as it was at some time. */
  map?: { image: Uint8Array; at: number };
  /** How the last war ended. */
  results?: Uint8Array;
}

declare module "#server/game/shared_book" {
  interface SharedSlots {
    guildWar: GuildWarBook;
  }
}

const STEP = 1000;
/** Services that have not looked for longer were away, or their machine has slept. */
const LONGEST_BREATH = 30_000;

/** The one war that all players of these services share. */
export class WarRoom {
  /** Told of the war as it has ended, with the results. */
  onEnd: (war: War, results: Uint8Array) => void = () => {};
  readonly fights: WarFights;
  private readonly robots = new WarRobots(isInhabitant);
  private running?: War;
  /** Until when everything has happened. */
  private reached = 0;

  constructor(private readonly players: Players) {
    this.fights = new WarFights((id) => peopleOf(players).find(id), players.shared);
  }

  get results() {
    return this.book?.results;
  }

  signedUpAt(playerId: number) {
    return this.book?.signUps[playerId] ?? 0;
  }

  hasSignedUp = (playerId: number) => this.signedUpAt(playerId) >= 1000 * mondayMidnight();

  signUp(playerId: number) {
    this.open().signUps[playerId] = clock.now();
  }

  /** This week's war, from the hour at which the guilds are known until it is over, with all that happened by now. */
  current(): War | undefined {
    // One without a map began with something that has failed, and was taken back.
    if (!this.running || !this.book?.map) {
      this.running = this.resume() ?? this.begin();
      // A war that is known to have begun and has no map would be over.
      this.keep();
    }
    if (!this.running) return undefined;
    this.step(this.running);
    if (clock.now() <= this.times.end) return this.running;
    this.end(this.running);
    // Where nobody looked for a week, the next one may have begun.
    return this.current();
  }

  /** Puts the map into the book as it is now. */
  keep() {
    if (this.running)
      this.open().map = { image: encodeImage(this.running.main.MsgWriteAll()), at: this.reached };
  }

  /** Since the map was kept last, nothing has happened there. */
  takeBack() {
    this.running = undefined;
  }

  /** For those who build the game: as if this week's war had never been. */
  forget() {
    Object.assign(this.open(), { map: undefined, times: undefined });
    this.running = undefined;
  }

  private get book() {
    return this.players.shared.look("guildWar");
  }

  private get times() {
    return this.book?.times ?? { start: 0, brawl: 0, end: 0 };
  }

  private open() {
    return this.players.shared.open("guildWar", () => ({ signUps: {}, count: 0 }));
  }

  /** The services may have been away in the middle of it. */
  private resume() {
    const map = this.book?.map;
    if (!map) return undefined;
    const main = new GameEntity.GVGMain();
    main.MsgReadFromBuffer(map.image, true);
    this.reached = map.at;
    return this.warOn(main);
  }

  private begin() {
    const { Grouping, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
    const now = clock.now();
    const [known, start, brawl, end] = [Grouping, Safe, Scuffle, GVGEnd].map(
      (phase) => 1000 * startOf(phase),
    );
    if (now < known || now > end || this.times.end === end) return undefined;
    const signedUp = Object.keys(this.book?.signUps ?? {})
      .map(Number)
      .filter(this.hasSignedUp);
    const parties = partiesFor(this.players, signedUp);
    if (parties.length === 0) return undefined;
    const book = this.open();
    const fighters = new Set(parties.flatMap(({ members }) => members.map(({ id }) => id)));
    // Whoever has no guild now finds no way in with his next one, and is not to be called there.
    for (const id of signedUp) if (!fighters.has(id)) delete book.signUps[id];
    book.count += 1;
    book.times = { start, brawl, end };
    this.reached = start;
    this.fights.clear();
    return this.warOn(newWar(book.count, parties, now));
  }

  private warOn(main: War["main"]) {
    return new War(main, warRules, this.fights.fight, this.isProtected, this.times.start);
  }

  /** Inhabitants never take anybody's home, and in a truce nobody does. */
  private isProtected = ({ CityId, GuildId }: GameGVGCity, { PlayerId }: GameGVGPlayer) => {
    const isHome = this.running?.main.GVGGuild.get(GuildId)?.HomeId === CityId;
    return isHome && (isInhabitant(PlayerId) || clock.now() < this.times.brawl);
  };

  private step(war: War) {
    const { start, brawl, end } = this.times;
    while (this.reached + STEP <= Math.min(clock.now(), end)) {
      this.reached += STEP;
      war.step(this.reached);
      // No player could move his team meanwhile, and hundreds of fights at once would keep everybody waiting.
      const wasAway = clock.now() - this.reached > LONGEST_BREATH;
      this.robots.act(war, this.reached, wasAway || this.reached < brawl);
      if ((this.reached - start) % War.incomeEvery === 0) war.payIncome(this.reached);
    }
    // Whoever acts between two steps finds done what was due before.
    war.step(Math.min(clock.now(), end));
  }

  private end(war: War) {
    const results = resultsOf(war.main);
    const image = encodeImage(results.MsgWriteAll());
    Object.assign(this.open(), { results: image, map: undefined });
    this.running = undefined;
    sendPrizes(this.players, results);
    this.onEnd(war, image);
  }
}

const rooms = new WeakMap<Players, WarRoom>();

export function warRoomOf(players: Players): WarRoom {
  const room = rooms.get(players) ?? new WarRoom(players);
  rooms.set(players, room);
  return room;
}
