import type { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { CareState, CropEventType } from "#scripts/game_data/rules/farm_rules";
import type { Crop } from "./farm_events";
import { CropGrowState } from "./gamedata_farm";

export type CropEvent = InstanceType<typeof GameEntity.CropEvent>;

const eventRow = ({ EventId }: CropEvent) => ConfigLoad.FarmCropEventConfigData.getOne(EventId);

/**
 * Returns a crop's stage, the share of the stage that has passed, and the milliseconds until the crop is
 * ripe.
 */
export function growthOf({ CropId, PlatTime }: Crop, now: number) {
  const { halfTime = 0, growTime = 0 } = ConfigLoad.FarmCropConfigData.getOne(CropId) ?? {};
  const age = (now - PlatTime) / 1000;
  const msLeft = 1000 * (growTime - age);
  if (age >= growTime) return { state: CropGrowState.GrowFinsh, fraction: 1, left: 0 };
  if (age < halfTime) return { state: CropGrowState.Sprout, fraction: age / halfTime, left: msLeft };
  return { state: CropGrowState.GrowHalf, fraction: (age - halfTime) / (growTime - halfTime), left: msLeft };
}

/** Path of a crop's figure at a stage, with its animation. */
export function figureOf({ CropId }: Crop, state: CropGrowState) {
  const images = ConfigLoad.FarmCropConfigData.getOne(CropId)?.image.split(",") ?? [];
  const [figure, suffix] = (images[state - 1] ?? "").split(":");
  return { path: `animation/farm/${figure}`, animation: `stand_${suffix}` };
}

const eventsIn = ({ CropEvents }: Crop, state: CareState) =>
  [...CropEvents.values()].filter(({ State }) => State === state).sort((a, b) => a.StartTime - b.StartTime);

/** Care that a crop still needs, in order of time. */
export const waitingEvents = (crop: Crop) => eventsIn(crop, CareState.Wanted);

/**
 * Returns the care that a crop needs now and the milliseconds left to provide it, or undefined if there is
 * none.
 */
export function wantedCare(waiting: readonly CropEvent[], now: number) {
  for (const event of waiting) {
    const { type = CropEventType.None, waitTime = 0 } = eventRow(event) ?? {};
    const msLeft = event.StartTime + 1000 * waitTime - now;
    if (event.StartTime <= now && msLeft >= 0) return { type: type as CropEventType, left: msLeft };
  }
  return undefined;
}

/** Returns the care in progress on a crop and the milliseconds left, or undefined if there is none. */
export function careUnderWay(crop: Crop, now: number) {
  const event = eventsIn(crop, CareState.UnderWay).at(-1);
  if (!event) return undefined;
  const { type = CropEventType.None, runTime = 0 } = eventRow(event) ?? {};
  return { event, type: type as CropEventType, left: event.OperateTime + 1000 * runTime - now };
}
