import { TIME_ONE_DAY_MSEC, TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { CareState, PLOT_IDS, SPECIAL_PLOT_ID } from "#scripts/game_data/rules/farm_rules";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { createSeededRandom, pickRandomWith, type RandomSource } from "../inhabitants/seeded_random";
import { tables } from "../tables";

export type Crop = InstanceType<typeof GameEntity.GameDomainCrop>;
export type CropEvent = InstanceType<typeof GameEntity.CropEvent>;

const cropRows = Object.values(tables.FarmCropConfigData.getAll());
const seedRows = Object.values(tables.FarmSeedConfigData.getAll());
const eventRows = Object.values(tables.FarmCropEventConfigData.getAll());

export const getCropRow = (id: number) => tables.FarmCropConfigData.getOne(id);
export const getEventRow = (id: number) => tables.FarmCropEventConfigData.getOne(id);
export const isSpecial = ({ PlotId }: Crop) => PlotId === SPECIAL_PLOT_ID;
export const getRipeTime = ({ CropId, PlatTime }: Crop) =>
  PlatTime + 1000 * (getCropRow(CropId)?.growTime ?? 0);

/** Returns the care that a crop needs now, or undefined if it needs none. */
export const findPendingCare = ({ CropEvents }: Crop, now: number) =>
  CropEvents.values().find(
    ({ State, StartTime, EventId }) =>
      State === CareState.Wanted &&
      StartTime <= now &&
      now <= StartTime + 1000 * (getEventRow(EventId)?.waitTime ?? 0),
  );

/** Returns the experience at which a special crop is fully grown. */
export const getFullExperience = (cropId: number) =>
  tables.FarmGrowConfigData.getExperienceByFruitID(cropId) ?? Number.POSITIVE_INFINITY;

/** Returns a new crop on a plot, with the times at which it will need care. */
export function createCrop(
  seed: TableRow<"FarmSeedConfigData">,
  CropUid: number,
  PlotId: number,
  PlatTime: number,
) {
  const crop = new GameEntity.GameDomainCrop();
  Object.assign(crop, { CropUid, PlotId, PlatTime, CropId: seed.fruitID, CropSeedId: seed.ID });
  for (const { ID, startTime } of eventRows.filter(({ cropID }) => cropID === seed.fruitID)) {
    crop.CropEvents.getOrCreate(ID, { UniqueId: ID, EventId: ID, StartTime: PlatTime + 1000 * startTime });
  }
  return crop;
}

// The inhabitants' crops. On each plot, one round follows another: planted, grown, ripe for a while, briefly
// empty.

const MIN_RIPE_MS = 20 * TIME_ONE_MIN_MSEC;
const EMPTY_MS = 10 * TIME_ONE_MIN_MSEC;
const ANIMAL_GROWTH_MS = 4 * TIME_ONE_DAY_MSEC;
/** One in this many ripe crops attracts an inhabitant as a thief, if it can be stolen more than once. */
const THIEF_ODDS = 3;
/**
 * Number of thefts that an inhabitant is assumed to have made before on the same day. It makes the next theft
 * slow enough to be noticed.
 */
const EARLIER_THEFTS = 10;

/** Returns the number of the current round on a plot, and its start in milliseconds. */
function getRound(now: number, length: number, random: RandomSource) {
  const shift = Math.floor(random() * length);
  const round = Math.floor((now - shift) / length);
  return { round, begin: round * length + shift };
}

export function createInhabitantCrops(id: number, now: number): Crop[] {
  return [...PLOT_IDS.flatMap((plot) => createPlotCrop(id, plot, now) ?? []), createAnimal(id, now)];
}

function createPlotCrop(id: number, plot: number, now: number) {
  const random = createSeededRandom("plot", id, plot);
  const { ID, growTime } = pickRandomWith(random, cropRows);
  const ripeFor = Math.max(MIN_RIPE_MS, (1000 * growTime) / 3);
  const { round, begin } = getRound(now, 1000 * growTime + ripeFor + EMPTY_MS, random);
  const witherTime = begin + 1000 * growTime + ripeFor;
  const seed = seedRows.find(({ fruitID }) => fruitID === ID);
  return seed && now < witherTime ? createCrop(seed, 10 * round + plot, plot, begin) : undefined;
}

/**
 * Returns when an inhabitant comes to steal a crop, and the number of their earlier thefts. Undefined if none
 * comes.
 */
export function findThief(owner: number, crop: Crop) {
  const random = createSeededRandom("thief", owner, crop.CropUid);
  // Inhabitants only steal crops that can be stolen more than once, so never carrots.
  const isWorthIt = (getCropRow(crop.CropId)?.stealTimes ?? 0) > 1;
  if (!isWorthIt || random() * THIEF_ODDS > 1) return undefined;
  return { at: getRipeTime(crop) + Math.floor((random() * MIN_RIPE_MS) / 2), earlierThefts: EARLIER_THEFTS };
}

export const getInhabitantAnimalId = (id: number) =>
  pickRandomWith(
    createSeededRandom("animal", id),
    seedRows.filter(({ type }) => type === 2),
  ).fruitID;

function createAnimal(id: number, now: number) {
  const animal = getInhabitantAnimalId(id);
  const { round, begin } = getRound(now, ANIMAL_GROWTH_MS, createSeededRandom("raised", id));
  const seed = seedRows.find(({ fruitID }) => fruitID === animal) as (typeof seedRows)[number];
  const crop = createCrop(seed, 10 * round + PLOT_IDS.length, SPECIAL_PLOT_ID, begin);
  // Round down to thousands, because all prizes of the wheel add such amounts.
  crop.Exp = 1000 * Math.floor((getFullExperience(animal) * (now - begin)) / ANIMAL_GROWTH_MS / 1000);
  return crop;
}
