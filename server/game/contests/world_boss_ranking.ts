import { AppConst } from "#scripts/protocol/app_const";
import { fightStage } from "../fights/arranged_fights";
import { allGuilds, type Guild, levelOf, memberIds, presidentOf } from "../guild/guild_book";
import { diceOf } from "../inhabitants/dice";
import { type Person, peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Players } from "../players";
import { byScore, type Ranked } from "./rankings";

/*
 * Damage that everybody has done to the world boss. That of the players is in the shared book; that of the
 * inhabitants is computed from their strength, and grows with them from day to day.
 */

export interface BossSeason {
  /** When it began, in seconds. */
  season: number;
  /** ID of the boss's stage. */
  field: number;
  /** The best fight of each player, by ID. */
  hits: Record<number, { damage: number; at: number }>;
}

interface GuildPlace {
  guild: Readonly<Guild>;
  damage: number;
}

/** Maximum length of the lists that are sent. Players after that still get their own rank. */
const LONGEST = 200;
/** Number of inhabitants who really fight. The damage of all others is interpolated. */
const FIGHTS = 7;
/** Share of the inhabitants who take part. */
const PART = 0.4;
/** Maximum share of the damage that an inhabitant loses by bad luck. */
const BAD_DAY = 0.9;

/** Returns all participants by their damage, the highest first. */
export function bossPlaces(players: Players, { season, field, hits }: BossSeason): Ranked[] {
  const people = peopleOf(players);
  const real = Object.entries(hits).flatMap(([id, { damage, at }]) => {
    const person = people.find(Number(id));
    return person ? { person, score: damage, scoredAt: at } : [];
  });
  const damageAt = damageByPower(players, field);
  const others = people.madeUp().flatMap((person) => {
    const dice = diceOf("world boss", season, person.id);
    const misfortune = dice();
    if (dice() > PART) return [];
    const score = Math.round(damageAt(person.power) * (1 - BAD_DAY * misfortune));
    return { person, score, scoredAt: season };
  });
  return [...real, ...others].filter(({ score }) => score > 0).sort(byScore);
}

/** Returns the guilds by the total damage of their members, the highest first. */
export function bossGuildPlaces(players: Players, places: readonly Ranked[]): GuildPlace[] {
  const deeds = new Map(places.map(({ person, score }) => [person.id, score]));
  const damageOf = (guild: Readonly<Guild>) =>
    memberIds(guild).reduce((sum, id) => sum + (deeds.get(id) ?? 0), 0);
  return allGuilds(players)
    .map((guild) => ({ guild, damage: damageOf(guild) }))
    .sort((a, b) => b.damage - a.damage);
}

/** One sampled fight: logarithms of the fighter's power and of the damage dealt to the boss. */
interface Measure {
  power: number;
  damage: number;
}

/**
 * Sampled fights, by the day's weakest inhabitant (a new object each day, so old samples are
 * garbage-collected) and by the boss's stage.
 */
const measures = new WeakMap<Person, Map<number, Measure[]>>();
/**
 * The last complete samples, by the boss's stage. They are used in the first seconds of a day, so that nobody
 * waits for the new fights.
 */
const complete = new WeakMap<Players, Map<number, Measure[]>>();

/**
 * Runs the next sampled fight. The boss is as strong against inhabitants as against players, so a few fights
 * show what their strength is worth. Each takes some time, so they are fought one by one before they are
 * needed. Returns false if none is left.
 */
export function measureNext(players: Players, field: number) {
  const inhabitants = peopleOf(players).madeUp();
  const points = pointsOf(inhabitants, field);
  if (points.length === FIGHTS) return false;
  const sorted = [...inhabitants].sort((a, b) => a.power - b.power);
  const person = sorted[Math.round((points.length * (sorted.length - 1)) / (FIGHTS - 1))];
  const { FightDamage } = fightStage(AppConst.WorldBossId, field, person.record, { seed: 1 });
  points.push({ power: Math.log(person.power), damage: Math.log(Math.max(1, FightDamage)) });
  return true;
}

function pointsOf([first]: readonly Person[], field: number) {
  const known = measures.get(first) ?? new Map<number, Measure[]>();
  measures.set(first, known);
  const points = known.get(field) ?? [];
  known.set(field, points);
  return points;
}

function damageByPower(players: Players, field: number) {
  const known = complete.get(players) ?? new Map<number, Measure[]>();
  complete.set(players, known);
  const today = pointsOf(peopleOf(players).madeUp(), field);
  if (!known.has(field)) while (measureNext(players, field));
  if (today.length === FIGHTS) known.set(field, today);
  const points = known.get(field) ?? today;
  return (power: number) => {
    const at = Math.log(power);
    // Somebody may be stronger than the strongest inhabitant was yesterday.
    const next = 1 + points.slice(1, -1).filter((point) => point.power < at).length;
    const [low, high] = [points[next - 1], points[next]];
    const share = (at - low.power) / (high.power - low.power);
    return Math.exp(low.damage + share * (high.damage - low.damage));
  };
}

/** Encodes the ranking. Here and below, entries are lists without field names. */
export const playersImage = (places: readonly Ranked[]) => listImage(places.slice(0, LONGEST).map(entryOf));

export const guildsImage = (players: Players, places: readonly GuildPlace[]) =>
  listImage(
    places.slice(0, LONGEST).map(({ guild, damage }) => {
      const president = peopleOf(players).find(presidentOf(guild));
      const { gloop = 0, wing = 0, fashion = 0, seniorWing = 0 } = president?.face.bossLeader ?? {};
      const { id, name, icon } = guild;
      return [id, levelOf(guild), name, icon, damage, gloop, wing, fashion, seniorWing];
    }),
  );

function entryOf({ person, score, scoredAt }: Ranked) {
  const { face } = person;
  const { gloop, wing, fashion, seniorWing } = face.bossLeader;
  return [
    person.id,
    scoredAt,
    Math.round(person.power),
    face.picture,
    person.name,
    gloop,
    wing,
    face.gloopPicture,
    face.frame,
    face.title,
    score,
    fashion,
    seniorWing,
  ];
}
