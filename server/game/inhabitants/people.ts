import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { nextDay } from "../days";
import type { Player } from "../player";
import type { Players } from "../players";
import { diceOf, shuffleWith } from "./dice";
import { type Identity, powerAt, recordOf } from "./inhabitant_record";
import { guildNames, nameOf } from "./names";
import { type Pace, pacesOf } from "./paces";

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
  /** Made when somebody asks for it. */
  readonly record: GamePlayer;
  /** Only for those who really play. */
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

/** Steps of the robots' table. A newcomer stands below the first one. */
const [WEAKEST, STRONGEST] = [-5, 56];

/** Most of them keep up with one of the players: a tenth stands above him, few of them far, the others down to so many steps below. */
const FOLLOWERS = 0.8;
const [LEAD, DEPTH] = [7, 60];

export const isInhabitant = (id: number) => id >= FIRST_ID && id < FIRST_ID + COUNT;

class People {
  private day = -1;
  private inhabitants: readonly Inhabitant[] = [];
  private byPower: readonly Person[] = [];

  constructor(private readonly players: Players) {}

  /** One of those who are made up. */
  get(id: number): Person | undefined {
    return isInhabitant(id) ? this.today()[id - FIRST_ID] : undefined;
  }

  find(id: number): Person | undefined {
    const player = isInhabitant(id) ? undefined : this.players.get(id);
    return player ? personOf(player) : this.get(id);
  }

  everybody(): Person[] {
    return [...this.players.all().map(personOf), ...this.today()];
  }

  /** Those who are made up, always in the same order. */
  madeUp(): readonly Person[] {
    return this.today();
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
    const at = this.byPower.findIndex((person) => person.power >= power);
    const middle = at < 0 ? COUNT : at;
    const dice = diceOf("around", salt);
    const weaker = this.byPower.slice(Math.max(0, middle - count), middle);
    const stronger = this.byPower.slice(middle, middle + count);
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
    const members = this.byPower.filter((person) => person.guildId === id).reverse();
    return { id, name, icon: 1 + (index % ICONS), members };
  }

  private today() {
    const day = Math.max(0, Math.round((nextDay() - this.players.opened) / TIME_ONE_DAY_MSEC));
    if (day === this.day) return this.inhabitants;
    this.day = day;
    const paces = pacesOf(this.players, day);
    this.inhabitants = Array.from({ length: COUNT }, (_, index) => this.meet(index, day, paces));
    this.byPower = [...this.inhabitants].sort((a, b) => a.power - b.power);
    return this.inhabitants;
  }

  private meet(index: number, day: number, paces: readonly Pace[]) {
    const id = FIRST_ID + index;
    const dice = diceOf("inhabitant", id);
    const talent = dice();
    const own = WEAKEST + talent * (stepOfBest(day) - WEAKEST);
    const pace = dice() < FOLLOWERS ? paces[Math.floor(dice() * paces.length)] : undefined;
    const kept = pace ? behind(pace.step, talent) : WEAKEST;
    const step = Math.max(own, kept);
    const identity: Identity = {
      id,
      name: nameOf(index),
      step,
      power: powerAt(step),
      guildId: guildOf[index],
      model: kept > own ? pace?.player : undefined,
    };
    return new Inhabitant(identity, this.players);
  }
}

/** Ahead of whoever plays well: fast in the first days, slowly afterwards, like a player's own growth. */
const stepOfBest = (day: number) => Math.min(STRONGEST, 16 + 12 * Math.log(1 + day));

/** Somewhere between a little above a player and far below him. */
function behind(pace: number, talent: number) {
  const lowest = Math.max(WEAKEST, pace - DEPTH);
  const lead = lowest + talent * (pace + LEAD - lowest) - pace;
  // Even who is better than his power says finds his master.
  return pace + lead * (1 + Math.max(0, lead) / LEAD);
}

class Inhabitant implements Person {
  private made?: GamePlayer;

  constructor(
    private readonly identity: Identity,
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

  get record() {
    this.made ??= recordOf(this.identity, this.players);
    return this.made;
  }
}

class RealPerson implements Person {
  constructor(readonly player: Player) {}

  get id() {
    return this.player.id;
  }

  get name() {
    return this.record.StringPropMgr.nick;
  }

  get power() {
    return fightingPower(this.record);
  }

  get guildId() {
    return this.record.GuildManager.GuildId;
  }

  get record() {
    return this.player.record;
  }
}

/** A player among all the others. */
export const personOf = (player: Player): Person => new RealPerson(player);

const known = new WeakMap<Players, People>();

export function peopleOf(players: Players): People {
  const people = known.get(players) ?? new People(players);
  known.set(players, people);
  return people;
}
