import { AppConst } from "#scripts/protocol/app_const";
import { repeatWhile } from "../../repeat_while";
import { encodeList } from "../encode_list";
import { fightStage } from "../fights/arranged_fights";
import { type Guild, getGuildLevel, getGuilds, getMemberIds, getPresidentId } from "../guild/guild_store";
import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { compareScores, type Ranked } from "./rankings";

/*
 * The damage dealt to the world boss. The players' damage is stored. The inhabitants' damage is calculated
 * from their strength, so it grows from day to day.
 */

export interface BossSeason {
  /** Start of the season, in seconds. */
  season: number;
  /** ID of the boss's stage. */
  field: number;
  /** Each player's best fight, by player ID. */
  hits: Record<number, { damage: number; at: number }>;
}

interface RankedGuild {
  guild: Readonly<Guild>;
  damage: number;
}

/** Maximum length of the rankings that are sent. Players below that still get their own rank. */
const MAX_RANKING_LENGTH = 200;
/**
 * Number of inhabitants whose fights are simulated. The damage of all others is interpolated, because each
 * simulation takes time.
 */
const SAMPLE_COUNT = 7;
/** Share of the inhabitants who take part. */
const PARTICIPANT_SHARE = 0.4;
/** Maximum share of the damage that an inhabitant loses by bad luck. */
const MAX_BAD_LUCK = 0.9;

/** Returns all participants by their damage, the highest first. */
export function getBossRanking(players: Players, { season, field, hits }: BossSeason): Ranked[] {
  const people = getPlayerDirectory(players);
  const playerEntries = Object.entries(hits).flatMap(([id, { damage, at }]) => {
    const person = people.find(Number(id));
    return person ? { person, score: damage, scoredAt: at } : [];
  });
  const estimateDamage = createDamageEstimator(players, field);
  const inhabitantEntries = people.getInhabitants().flatMap((person) => {
    const random = createSeededRandom("world boss", season, person.id);
    const misfortune = random();
    if (random() > PARTICIPANT_SHARE) return [];
    const score = Math.round(estimateDamage(person.power) * (1 - MAX_BAD_LUCK * misfortune));
    return { person, score, scoredAt: season };
  });
  return [...playerEntries, ...inhabitantEntries].filter(({ score }) => score > 0).sort(compareScores);
}

/** Returns the guilds by the total damage of their members, the highest first. */
export function getBossGuildRanking(players: Players, ranking: readonly Ranked[]): RankedGuild[] {
  const damageByPlayer = new Map(ranking.map(({ person, score }) => [person.id, score]));
  const sumDamage = (guild: Readonly<Guild>) =>
    getMemberIds(guild).reduce((sum, id) => sum + (damageByPlayer.get(id) ?? 0), 0);
  return getGuilds(players)
    .map((guild) => ({ guild, damage: sumDamage(guild) }))
    .sort((a, b) => b.damage - a.damage);
}

/** One sampled fight: logarithms of the fighter's power and of the damage dealt to the boss. */
interface FightSample {
  power: number;
  damage: number;
}

/**
 * Sampled fights, by the inhabitant with the lowest ID (a new object each day, so old samples are
 * garbage-collected) and by the boss's stage.
 */
const todaysSamples = new WeakMap<Person, Map<number, FightSample[]>>();
/**
 * The last complete samples, by the boss's stage. Used in the first seconds of a day, so that no request has
 * to wait for new sampled fights.
 */
const lastCompleteSamples = new WeakMap<Players, Map<number, FightSample[]>>();

/**
 * Simulates the next sampled fight. Returns false if none is left. A few fights are enough, because the
 * damage of all other inhabitants is interpolated. Each takes some time, so they run one by one before they
 * are needed.
 */
export function sampleNextFight(players: Players, field: number) {
  const inhabitants = getPlayerDirectory(players).getInhabitants();
  const samples = getSamples(inhabitants, field);
  if (samples.length === SAMPLE_COUNT) return false;
  const sorted = [...inhabitants].sort((a, b) => a.power - b.power);
  const person = sorted[Math.round((samples.length * (sorted.length - 1)) / (SAMPLE_COUNT - 1))];
  const { FightDamage } = fightStage(AppConst.WorldBossId, field, person.record, { seed: 1 });
  samples.push({ power: Math.log(person.power), damage: Math.log(Math.max(1, FightDamage)) });
  return true;
}

function getSamples([first]: readonly Person[], field: number) {
  const samplesByStage = todaysSamples.get(first) ?? new Map<number, FightSample[]>();
  todaysSamples.set(first, samplesByStage);
  const samples = samplesByStage.get(field) ?? [];
  samplesByStage.set(field, samples);
  return samples;
}

function createDamageEstimator(players: Players, field: number) {
  const completeSamples = lastCompleteSamples.get(players) ?? new Map<number, FightSample[]>();
  lastCompleteSamples.set(players, completeSamples);
  const today = getSamples(getPlayerDirectory(players).getInhabitants(), field);
  if (!completeSamples.has(field)) repeatWhile(() => sampleNextFight(players, field));
  if (today.length === SAMPLE_COUNT) completeSamples.set(field, today);
  const samples = completeSamples.get(field) ?? today;
  return (power: number) => {
    const logPower = Math.log(power);
    // Extrapolate beyond the last sample: in the first seconds of a day, the samples are yesterday's, and the
    // strongest inhabitant may have grown since.
    const next = 1 + samples.slice(1, -1).filter((point) => point.power < logPower).length;
    const low = samples[next - 1];
    const high = samples[next];
    const fraction = (logPower - low.power) / (high.power - low.power);
    return Math.exp(low.damage + fraction * (high.damage - low.damage));
  };
}

/** Encodes the ranking of players. The entries are lists without field names. */
export const encodePlayers = (ranking: readonly Ranked[]) =>
  encodeList(ranking.slice(0, MAX_RANKING_LENGTH).map(toEntry));

export const encodeGuilds = (players: Players, ranking: readonly RankedGuild[]) =>
  encodeList(
    ranking.slice(0, MAX_RANKING_LENGTH).map(({ guild, damage }) => {
      const president = getPlayerDirectory(players).find(getPresidentId(guild));
      const { gloop = 0, wing = 0, fashion = 0, seniorWing = 0 } = president?.summary.bossLeader ?? {};
      const { id, name, icon } = guild;
      return [id, getGuildLevel(guild), name, icon, damage, gloop, wing, fashion, seniorWing];
    }),
  );

function toEntry({ person, score, scoredAt }: Ranked) {
  const { summary } = person;
  const { gloop, wing, fashion, seniorWing } = summary.bossLeader;
  return [
    person.id,
    scoredAt,
    Math.round(person.power),
    summary.picture,
    person.name,
    gloop,
    wing,
    summary.gloopPicture,
    summary.frame,
    summary.title,
    score,
    fashion,
    seniorWing,
  ];
}
