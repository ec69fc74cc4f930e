import { type EventName, regEvent } from "#scripts/client_core/events/event";
import type { GameEntity } from "#scripts/entity/game_entity";
import type { CropEventType } from "#scripts/game_data/rules/farm_rules";

export type Farm = InstanceType<typeof GameEntity.GameDomainFarm>;
export type Crop = InstanceType<typeof GameEntity.GameDomainCrop>;
export type CropLog = InstanceType<typeof GameEntity.CropLog>;

/** One plot of somebody's farm; without a crop it is empty. */
interface PlotNews {
  cropInfo?: Crop;
  landPos: number;
  playerId: number;
}

/** The farms' own events; sharing has its two in the chat. */
@regEvent("TerritoryFarm")
class FarmEvents {
  /** The special land of a farm. */
  FARM_CROP_UPDATE: EventName<[farm: Farm]>;
  /** The plots of a farm. */
  FARM_CROP_LAND_UPDATE: EventName<[farm: Farm]>;
  FARM_ONE_CROP_UPDATE: EventName<[plot: PlotNews]>;
  /** Somebody is at work on a plot. */
  FARM_CROP_SPINE_UPDATE: EventName<[plot: PlotNews]>;
  /** What the player himself does on other farms. */
  FARM_HELP_STEAL_UPDATE: EventName<[]>;
  FARM_CROP_THANK_UPDATE: EventName<[thanks: { thankedList: number[]; isAllThank: boolean }]>;
  RESET_FARM_REWARDS: EventName<[]>;
  FARM_WATERING_REWARD: EventName<[reward: { item: number; stage: number }]>;
  FARM_VIEW_REFRESH: EventName<[reason?: "water" | "harvest"]>;
  FARM_LAND_TIP_UPDATE: EventName<[land: { isRipe: boolean; isOccupied: boolean }]>;
  FARM_CROP_TIP_UPDATE: EventName<
    [plot: { isOccupied: boolean; event: CropEventType; landPos: number; playerOwner: number }]
  >;
  SELECT_SEED_ITEM: EventName<[]>;
  FARM_SPEC_SEED: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends FarmEvents {}
}
