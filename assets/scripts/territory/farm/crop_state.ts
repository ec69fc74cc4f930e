import type { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { CareState, CropEventType } from "#scripts/game_data/rules/farm_rules";
import type { Crop } from "./farm_events";
import { CropGrowState } from "./gamedata_farm";

export type CropEvent = InstanceType<typeof GameEntity.CropEvent>;

const getEventRow = ({ EventId }: CropEvent) => ConfigLoad.FarmCropEventConfigData.getOne(EventId);

/**
 * Returns a crop's growth stage, the share of that stage that has passed, and the milliseconds until the crop
 * is ripe.
 */
export function getGrowth({ CropId, PlatTime }: Crop, now: number) {
  const { halfTime = 0, growTime = 0 } = ConfigLoad.FarmCropConfigData.getOne(CropId) ?? {};
  const ageSeconds = (now - PlatTime) / 1000;
  const restMs = 1000 * (growTime - ageSeconds);
  if (ageSeconds >= growTime) return { state: CropGrowState.GrowFinsh, fraction: 1, msLeft: 0 };
  if (ageSeconds < halfTime)
    return { state: CropGrowState.Sprout, fraction: ageSeconds / halfTime, msLeft: restMs };
  return {
    state: CropGrowState.GrowHalf,
    fraction: (ageSeconds - halfTime) / (growTime - halfTime),
    msLeft: restMs,
  };
}

/** Returns the path of a crop's figure in a growth stage, and the name of its animation. */
export function getCropFigure({ CropId }: Crop, state: CropGrowState) {
  const images = ConfigLoad.FarmCropConfigData.getOne(CropId)?.image.split(",") ?? [];
  const [figure, suffix] = (images[state - 1] ?? "").split(":");
  return { path: `animation/farm/${figure}`, animation: `stand_${suffix}` };
}

const getEvents = ({ CropEvents }: Crop, state: CareState) =>
  [...CropEvents.values()].filter(({ State }) => State === state).sort((a, b) => a.StartTime - b.StartTime);

/** Returns the care that a crop hasn't been given, in order of time: needed now, needed later, or missed. */
export const getWaitingEvents = (crop: Crop) => getEvents(crop, CareState.Wanted);

/**
 * Returns the care that a crop needs now and the milliseconds left to provide it, or undefined if there is
 * none.
 */
export function findWantedCare(waiting: readonly CropEvent[], now: number) {
  for (const event of waiting) {
    const { type = CropEventType.None, waitTime = 0 } = getEventRow(event) ?? {};
    const restMs = event.StartTime + 1000 * waitTime - now;
    if (event.StartTime <= now && restMs >= 0) return { type: type as CropEventType, msLeft: restMs };
  }
  return undefined;
}

/** Returns the care in progress on a crop and the milliseconds left, or undefined if there is none. */
export function findCareInProgress(crop: Crop, now: number) {
  const event = getEvents(crop, CareState.UnderWay).at(-1);
  if (!event) return undefined;
  const { type = CropEventType.None, runTime = 0 } = getEventRow(event) ?? {};
  return { event, type: type as CropEventType, msLeft: event.OperateTime + 1000 * runTime - now };
}
