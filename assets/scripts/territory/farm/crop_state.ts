import type { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Care, CropEventType } from "#scripts/game_data/rules/farm_rules";
import type { Crop } from "./farm_events";
import { CropGrowState } from "./gamedata_farm";

export type CropEvent = InstanceType<typeof GameEntity.CropEvent>;

const eventRow = ({ EventId }: CropEvent) => ConfigLoad.FarmCropEventConfigData.getOne(EventId);

/** How far a crop on a plot has grown: its stage, the share of it that has passed, and the time until it is ripe. */
export function growthOf({ CropId, PlatTime }: Crop, now: number) {
  const { halfTime = 0, growTime = 0 } = ConfigLoad.FarmCropConfigData.getOne(CropId) ?? {};
  const age = (now - PlatTime) / 1000;
  const left = 1000 * (growTime - age);
  if (age >= growTime) return { state: CropGrowState.GrowFinsh, share: 1, left: 0 };
  if (age < halfTime) return { state: CropGrowState.Sprout, share: age / halfTime, left };
  return { state: CropGrowState.GrowHalf, share: (age - halfTime) / (growTime - halfTime), left };
}

/** The figure of a crop at a stage, and the animation that shows it. */
export function figureOf({ CropId }: Crop, state: CropGrowState) {
  const images = ConfigLoad.FarmCropConfigData.getOne(CropId)?.image.split(",") ?? [];
  const [figure, suffix] = (images[state - 1] ?? "").split(":");
  return { path: `animation/farm/${figure}`, animation: `stand_${suffix}` };
}

const eventsIn = ({ CropEvents }: Crop, state: Care) =>
  [...CropEvents.values()].filter(({ State }) => State === state).sort((a, b) => a.StartTime - b.StartTime);

/** What a crop may ask for, in the order in which it does. */
export const waitingEvents = (crop: Crop) => eventsIn(crop, Care.Wanted);

/** What a crop asks for now, and how long it does. */
export function wantedCare(waiting: readonly CropEvent[], now: number) {
  for (const event of waiting) {
    const { type = CropEventType.None, waitTime = 0 } = eventRow(event) ?? {};
    const left = event.StartTime + 1000 * waitTime - now;
    if (event.StartTime <= now && left >= 0) return { type: type as CropEventType, left };
  }
  return undefined;
}

/** Somebody is at work on the crop. */
export function careUnderWay(crop: Crop, now: number) {
  const event = eventsIn(crop, Care.UnderWay).at(-1);
  if (!event) return undefined;
  const { type = CropEventType.None, runTime = 0 } = eventRow(event) ?? {};
  return { event, type: type as CropEventType, left: event.OperateTime + 1000 * runTime - now };
}
