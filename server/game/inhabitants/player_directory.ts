import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getDayEnd } from "../days";
import type { Player } from "../player";
import type { Players } from "../players";
import { createRecord, type Identity } from "./inhabitant_record";
import { createLoadout, type Loadout } from "./loadout";
import { getInhabitantName, guildNames } from "./names";
import { getSummary, type PlayerSummary } from "./player_summary";
import { getPowerAtStep } from "./robots";
import { createSeededRandom, shuffleWith } from "./seeded_random";
import { getActivePlayers, getInhabitantSteps, type PlayerStep } from "./strength_curve";

/*
 * All people in the world: the players of this server, and some hundreds of simulated inhabitants, so that no
 * player is alone. The same inhabitants appear everywhere, and grow from day to day.
 *
 *   const people = getPlayerDirectory(player.players);
 *   people.selectInhabitantsNear(power, 5, player.id) // five of about the same strength
 *   people.find(id)?.record // to fight against, or to show
 *
 * Nothing about inhabitants is stored, and their records must not be changed. What a player did to an
 * inhabitant is kept in the shared store or in the player's `serverState`. Everything else that a feature
 * needs to know about an inhabitant comes from `createSeededRandom("its name", id, ...)`.
 */

export interface Person {
  readonly id: number;
  readonly name: string;
  readonly power: number;
  /** ID of the person's guild, or 0. */
  readonly guildId: number;
  /** The person as lists show them. */
  readonly summary: PlayerSummary;
  /** Everything that the person owns. Generated or loaded on first use. */
  readonly record: GamePlayer;
  /** Only set for real players. Reading it loads the player, so lists use `isInhabitant` instead. */
  readonly player?: Player;
}

export interface InhabitantsGuild {
  readonly id: number;
  readonly name: string;
  readonly icon: number;
  /** The strongest first, who is the leader. */
  readonly members: readonly Person[];
}

/**
 * First ID of the inhabitants. No account has such an ID. It is positive, so that clients request an
 * inhabitant's card from the server.
 */
const FIRST_INHABITANT_ID = 900_000_001;
/** First ID of the inhabitants' guilds. */
const FIRST_GUILD_ID = 900_001;
const INHABITANT_COUNT = 560;
/** Number of summaries generated in one go, which takes some milliseconds. */
const PEOPLE_PER_BATCH = 5;
/** Number of icons for guilds. */
const ICON_COUNT = 6;
/**
 * Returns the number of members in an inhabitants' guild. Each guild has room for players, and the remaining
 * inhabitants have no guild.
 */
const getGuildSize = (index: number) => 8 + (index % 6);

const memberships = guildNames.flatMap((_, index) =>
  new Array<number>(getGuildSize(index)).fill(FIRST_GUILD_ID + index),
);
/** Guild ID of each inhabitant, or 0. */
const guildIds = shuffleWith(
  createSeededRandom("guilds"),
  Array.from({ length: INHABITANT_COUNT }, (_, index) => memberships[index] ?? 0),
);

/** Talent from 0 to 1, by inhabitant. Members of guilds have a talent of at least 2/3. */
const talents = guildIds.map((guildId, index) => {
  const talent = createSeededRandom("inhabitant", FIRST_INHABITANT_ID + index)();
  return guildId ? (2 + talent) / 3 : talent;
});
/** Indexes of the inhabitants, the weakest first. */
const indexesByTalent = Array.from(talents.keys()).sort((a, b) => talents[a] - talents[b]);

export const isInhabitant = (id: number) =>
  id >= FIRST_INHABITANT_ID && id < FIRST_INHABITANT_ID + INHABITANT_COUNT;

class PlayerDirectory {
  private day = -1;
  private byId: readonly Person[] = [];
  private byPower: readonly Person[] = [];
  /** Inhabitants whose summaries are still to be generated today, the strongest last. */
  private unprepared: Inhabitant[] = [];

  constructor(private readonly players: Players) {}

  /** Returns an inhabitant, or undefined for any other ID. */
  getInhabitant(id: number): Person | undefined {
    return isInhabitant(id) ? this.getTodaysInhabitants()[id - FIRST_INHABITANT_ID] : undefined;
  }

  find(id: number): Person | undefined {
    if (isInhabitant(id)) return this.getInhabitant(id);
    const player = this.players.findInMemory(id);
    if (player) return toPerson(player);
    const summary = this.players.getSummary(id);
    return summary && new RealPerson(id, this.players, () => summary);
  }

  /** Returns the players in a list, with the list's data about each of them. */
  getListedPeople<About>(list: string, limit?: number) {
    return this.players.getEntries<About>(list, limit).flatMap(({ id, ...entry }) => {
      const person = this.find(id);
      return person ? [{ person, ...entry }] : [];
    });
  }

  /** Returns all inhabitants, always in the same order. */
  getInhabitants(): readonly Person[] {
    return this.getTodaysInhabitants();
  }

  /** Returns the inhabitants, the weakest first. They keep their order while they grow. */
  getInhabitantsWeakestFirst(): readonly Person[] {
    this.getTodaysInhabitants();
    return this.byPower;
  }

  /** Returns some inhabitants. The same seeds always select the same ones. */
  selectInhabitants(count: number, ...seeds: (string | number)[]): Person[] {
    return shuffleWith(createSeededRandom(...seeds), this.getInhabitants()).slice(0, Math.max(0, count));
  }

  /**
   * Returns some inhabitants of about this strength, the weakest first. Half of them are weaker, if there are
   * enough. The same `salt` selects the same inhabitants until their strengths change.
   */
  selectInhabitantsNear(power: number, count: number, salt: string | number): Person[] {
    this.getTodaysInhabitants();
    const firstStronger = this.byPower.findIndex((person) => person.power >= power);
    const middle = firstStronger < 0 ? INHABITANT_COUNT : firstStronger;
    const random = createSeededRandom("around", salt);
    const weaker = this.byPower.slice(Math.max(0, middle - count), middle);
    const stronger = this.byPower.slice(middle, middle + count);
    const fromBelow = Math.max(Math.min(Math.floor(count / 2), weaker.length), count - stronger.length);
    const selectedPeople = [
      ...shuffleWith(random, weaker).slice(0, fromBelow),
      ...shuffleWith(random, stronger).slice(0, count - fromBelow),
    ];
    return selectedPeople.sort((a, b) => a.power - b.power);
  }

  getGuilds(): InhabitantsGuild[] {
    return guildNames.map((_, index) => this.findGuild(FIRST_GUILD_ID + index) as InhabitantsGuild);
  }

  /**
   * Returns one of the inhabitants' own guilds, without players who have joined it: they are in the stored
   * guild.
   */
  findGuild(id: number): InhabitantsGuild | undefined {
    const index = id - FIRST_GUILD_ID;
    const name = guildNames[index];
    if (!name) return undefined;
    this.getTodaysInhabitants();
    const members = this.byPower.filter((person) => person.guildId === id).reverse();
    return { id, name, icon: 1 + (index % ICON_COUNT), members };
  }

  /**
   * Generates some summaries in advance, starting at the top of the rankings, because hundreds at once would
   * take too long.
   */
  prepare() {
    this.getTodaysInhabitants();
    for (const person of this.unprepared.splice(-PEOPLE_PER_BATCH)) person.prepareSummary();
  }

  private getTodaysInhabitants() {
    const day = Math.max(0, Math.round((getDayEnd() - this.players.openedAt) / TIME_ONE_DAY_MSEC));
    if (day === this.day) return this.byId;
    this.day = day;
    const activePlayers = getActivePlayers(this.players);
    const steps = getInhabitantSteps(day, this.players, INHABITANT_COUNT);
    const inhabitants = indexesByTalent.map((index, rank) => {
      const identity = {
        id: FIRST_INHABITANT_ID + index,
        name: getInhabitantName(index),
        step: steps[rank],
        power: getPowerAtStep(steps[rank]),
        guildId: guildIds[index],
      };
      return new Inhabitant(identity, activePlayers, this.players);
    });
    this.byPower = inhabitants;
    this.unprepared = [...inhabitants];
    this.byId = [...inhabitants].sort((a, b) => a.id - b.id);
    return this.byId;
  }
}

class Inhabitant implements Person {
  private loadout?: Loadout;
  /** A weak reference, because the record is large, and can be generated again. */
  private cachedRecord?: WeakRef<GamePlayer>;
  private cachedSummary?: PlayerSummary;

  constructor(
    private readonly identity: Identity,
    private readonly activePlayers: readonly PlayerStep[],
    private readonly players: Players,
  ) {}

  get id() {
    return this.identity.id;
  }

  get name() {
    return this.identity.name;
  }

  get power() {
    return this.identity.power;
  }

  get guildId() {
    return this.identity.guildId;
  }

  get summary() {
    return this.prepareSummary();
  }

  /** Generates the summary if that hasn't been done yet. */
  prepareSummary() {
    this.cachedSummary ??= { ...getSummary(this.record), name: this.name, power: this.power };
    return this.cachedSummary;
  }

  get record() {
    const cachedRecord = this.cachedRecord?.deref();
    if (cachedRecord) return cachedRecord;
    const { id, step } = this.identity;
    this.loadout ??= createLoadout(id, step, this.activePlayers, this.players);
    const record = createRecord(this.identity, this.loadout, this.players);
    this.cachedRecord = new WeakRef(record);
    return record;
  }
}

class RealPerson implements Person {
  /** Cached, because a summary takes a moment to generate, and rankings compare people again and again. */
  private cachedSummary?: PlayerSummary;

  constructor(
    readonly id: number,
    private readonly players: Players,
    private readonly readSummary: () => PlayerSummary,
  ) {}

  get name() {
    return this.summary.name;
  }

  get power() {
    return this.summary.power;
  }

  get guildId() {
    return this.summary.guildId;
  }

  get summary() {
    this.cachedSummary ??= this.readSummary();
    return this.cachedSummary;
  }

  get record() {
    return this.player.record;
  }

  get player() {
    const player = this.players.get(this.id);
    if (!player) throw new Error(`player ${this.id} cannot be loaded`);
    return player;
  }
}

/** Returns how far a person's power is from `power`, in either direction, on a logarithmic scale. */
export const getPowerGap = (person: Person, power: number) =>
  Math.abs(Math.log((person.power + 1) / (power + 1)));

/** Sorts people by the distance of their power to this one, the nearest first. */
export function sortNearestFirst(people: readonly Person[], power: number): Person[] {
  const measured = people.map((person) => ({ person, distance: getPowerGap(person, power) }));
  return measured.sort((a, b) => a.distance - b.distance).map(({ person }) => person);
}

export const toPerson = ({ id, players, record }: Player): Person =>
  new RealPerson(id, players, () => getSummary(record));

const directories = new WeakMap<Players, PlayerDirectory>();

export function getPlayerDirectory(players: Players): PlayerDirectory {
  const people = directories.get(players) ?? new PlayerDirectory(players);
  directories.set(players, people);
  return people;
}
