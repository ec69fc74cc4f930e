import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { nextDay } from "../days";
import type { Player } from "../player";
import type { Players } from "../players";
import { diceOf, shuffleWith } from "./dice";
import { type Face, faceOf } from "./faces";
import { type Identity, recordOf } from "./inhabitant_record";
import { type Look, lookOf } from "./looks";
import { guildNames, nameOf } from "./names";
import { powerAt } from "./robots";
import { begunPlayers, type Standing, strengthsOn } from "./row";

/*
 * Everybody who lives in the world: the players of these services, and some hundreds who are made up, so that
 * nobody plays alone. The same faces come back everywhere, and grow from day to day.
 *
 *   const people = peopleOf(player.players);
 *   people.around(fightingPower(player.record), 5, player.id)   // five to choose from, some stronger, some weaker
 *   people.find(id)?.record                                      // to fight against, to show
 *
 * Nothing of those who are made up is stored, and nothing is to be changed in their records. What a player did to
 * one of them goes into the shared book or into his own notes; what else a feature wants to know of one of them it
 * throws with `diceOf("its name", id, ...)`.
 */

export interface Person {
  readonly id: number;
  readonly name: string;
  readonly power: number;
  /** 0 for none. */
  readonly guildId: number;
  /** What lists show of him. */
  readonly face: Face;
  /** Made, or loaded, when somebody asks for it: to fight against him, or to look at all that he has. */
  readonly record: GamePlayer;
  /** Only for those who really play. Loads him, so lists ask `isInhabitant`. */
  readonly player?: Player;
}

export interface InhabitantsGuild {
  readonly id: number;
  readonly name: string;
  readonly icon: number;
  /** The strongest first: he leads it. */
  readonly members: readonly Person[];
}

/** Ids that no account has. They are positive: the client asks the server for the cards of such people. */
const FIRST_ID = 900_000_001;
const FIRST_GUILD = 900_001;
const COUNT = 560;
/** So many faces take some milliseconds. */
const PREPARED = 5;
/** That a guild can choose from. */
const ICONS = 6;
/** Some guilds are larger, but each has room for players. The other inhabitants have none. */
const guildSize = (index: number) => 8 + (index % 6);

const memberships = guildNames.flatMap((_, index) =>
  new Array<number>(guildSize(index)).fill(FIRST_GUILD + index),
);
/** By inhabitant; 0 for none. */
const guildOf = shuffleWith(
  diceOf("guilds"),
  Array.from({ length: COUNT }, (_, index) => memberships[index] ?? 0),
);

/** Whoever is in a guild belongs to the better third. */
const talents = guildOf.map((guildId, index) => {
  const talent = diceOf("inhabitant", FIRST_ID + index)();
  return guildId ? (2 + talent) / 3 : talent;
});
/** Who stands at each place of the row, the weakest first. */
const places = Array.from(talents.keys()).sort((a, b) => talents[a] - talents[b]);

export const isInhabitant = (id: number) => id >= FIRST_ID && id < FIRST_ID + COUNT;

class People {
  private day = -1;
  private inhabitants: readonly Person[] = [];
  private row: readonly Person[] = [];
  /** Whose faces are still to be made today, the strongest last. */
  private unseen: Person[] = [];

  constructor(private readonly players: Players) {}

  /** One of those who are made up. */
  get(id: number): Person | undefined {
    return isInhabitant(id) ? this.today()[id - FIRST_ID] : undefined;
  }

  find(id: number): Person | undefined {
    if (isInhabitant(id)) return this.get(id);
    const player = this.players.present(id);
    if (player) return personOf(player);
    const face = this.players.faceOf(id);
    return face && new RealPerson(id, this.players, () => face);
  }

  /** The players in a list, with what it tells of each. */
  listed<About>(list: string, most?: number) {
    return this.players.listed<About>(list, most).flatMap(({ id, ...entry }) => {
      const person = this.find(id);
      return person ? [{ person, ...entry }] : [];
    });
  }

  /** Those who are made up, always in the same order. */
  madeUp(): readonly Person[] {
    return this.today();
  }

  /** The weakest first. Each keeps his place among the others while they grow. */
  weakestFirst(): readonly Person[] {
    this.today();
    return this.row;
  }

  /** Some who are made up, the same ones for the same words. */
  some(count: number, ...words: (string | number)[]): Person[] {
    return shuffleWith(diceOf(...words), this.madeUp()).slice(0, Math.max(0, count));
  }

  /**
   * Some who are made up and about as strong, the weakest first, half of them weaker if there are as many. The salt
   * says for whom or what: another one gives others, the same one the same until they have grown.
   */
  around(power: number, count: number, salt: string | number): Person[] {
    this.today();
    const at = this.row.findIndex((person) => person.power >= power);
    const middle = at < 0 ? COUNT : at;
    const dice = diceOf("around", salt);
    const weaker = this.row.slice(Math.max(0, middle - count), middle);
    const stronger = this.row.slice(middle, middle + count);
    const fromBelow = Math.max(Math.min(Math.floor(count / 2), weaker.length), count - stronger.length);
    const chosen = [
      ...shuffleWith(dice, weaker).slice(0, fromBelow),
      ...shuffleWith(dice, stronger).slice(0, count - fromBelow),
    ];
    return chosen.sort((a, b) => a.power - b.power);
  }

  guilds(): InhabitantsGuild[] {
    return guildNames.map((_, index) => this.guild(FIRST_GUILD + index) as InhabitantsGuild);
  }

  /** One that nobody has founded. Players who joined it are in the guilds' own records. */
  guild(id: number): InhabitantsGuild | undefined {
    const index = id - FIRST_GUILD;
    const name = guildNames[index];
    if (!name) return undefined;
    this.today();
    const members = this.row.filter((person) => person.guildId === id).reverse();
    return { id, name, icon: 1 + (index % ICONS), members };
  }

  /** Makes some faces ahead, from the top of the rankings on: a list of hundreds would have others wait for them. */
  prepare() {
    this.today();
    for (const person of this.unseen.splice(-PREPARED)) void person.face;
  }

  private today() {
    const day = Math.max(0, Math.round((nextDay() - this.players.opened) / TIME_ONE_DAY_MSEC));
    if (day === this.day) return this.inhabitants;
    this.day = day;
    const standings = begunPlayers(this.players);
    const strengths = strengthsOn(day, this.players, COUNT);
    this.row = places.map((index, place) => {
      const identity = {
        id: FIRST_ID + index,
        name: nameOf(index),
        step: strengths[place],
        power: powerAt(strengths[place]),
        guildId: guildOf[index],
      };
      return new Inhabitant(identity, standings, this.players);
    });
    this.unseen = [...this.row];
    this.inhabitants = [...this.row].sort((a, b) => a.id - b.id);
    return this.inhabitants;
  }
}

class Inhabitant implements Person {
  private look?: Look;
  /** Large, and the same whenever it is made from this look. */
  private made?: WeakRef<GamePlayer>;
  private shown?: Face;

  constructor(
    private readonly identity: Identity,
    private readonly standings: readonly Standing[],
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

  get face() {
    this.shown ??= { ...faceOf(this.record), name: this.name, power: this.power };
    return this.shown;
  }

  get record() {
    const known = this.made?.deref();
    if (known) return known;
    const { id, step } = this.identity;
    this.look ??= lookOf(id, step, this.standings, this.players);
    const record = recordOf(this.identity, this.look, this.players);
    this.made = new WeakRef(record);
    return record;
  }
}

class RealPerson implements Person {
  /** Takes a moment to make, and rankings compare people again and again. */
  private shown?: Face;

  constructor(
    readonly id: number,
    private readonly players: Players,
    private readonly see: () => Face,
  ) {}

  get name() {
    return this.face.name;
  }

  get power() {
    return this.face.power;
  }

  get guildId() {
    return this.face.guildId;
  }

  get face() {
    this.shown ??= this.see();
    return this.shown;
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

/** How many times stronger or weaker somebody is, as a number that can be added up. */
export const gapTo = (person: Person, power: number) => Math.abs(Math.log((person.power + 1) / (power + 1)));

/** Whose power is nearest to this one comes first. */
export function nearestFirst(people: readonly Person[], power: number): Person[] {
  const measured = people.map((person) => ({ person, distance: gapTo(person, power) }));
  return measured.sort((a, b) => a.distance - b.distance).map(({ person }) => person);
}

/** A player among all the others. */
export const personOf = ({ id, players, record }: Player): Person =>
  new RealPerson(id, players, () => faceOf(record));

const known = new WeakMap<Players, People>();

export function peopleOf(players: Players): People {
  const people = known.get(players) ?? new People(players);
  known.set(players, people);
  return people;
}
