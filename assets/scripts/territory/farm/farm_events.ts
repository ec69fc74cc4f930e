import { type EventName, regEvent } from "#scripts/client_core/events/event";
import type { GameEntity } from "#scripts/entity/game_entity";
import type { CropEventType } from "#scripts/game_data/rules/farm_rules";

export type Farm = InstanceType<typeof GameEntity.GameDomainFarm>;
export type Crop = InstanceType<typeof GameEntity.GameDomainCrop>;
export type CropLog = InstanceType<typeof GameEntity.CropLog>;

/** A plot of a player's farm. Without `cropInfo` it is empty. */
interface PlotChange {
  cropInfo?: Crop;
  landPos: number;
  playerId: number;
}

/** Events of the farms. The two for sharing are declared with the chat. */
@regEvent("TerritoryFarm")
class FarmEvents {
  /** The special plot of a farm has changed, or was loaded again. */
  FARM_CROP_UPDATE: EventName<[farm: Farm]>;
  /** The plots of a farm have changed. */
  FARM_CROP_LAND_UPDATE: EventName<[farm: Farm]>;
  FARM_ONE_CROP_UPDATE: EventName<[plot: PlotChange]>;
  /** The player has started to care for a crop, on any farm. */
  FARM_CROP_SPINE_UPDATE: EventName<[plot: PlotChange]>;
  /** The player has started to help or steal on a farm, or has claimed the reward for it. */
  FARM_HELP_STEAL_UPDATE: EventName;
  FARM_CROP_THANK_UPDATE: EventName<[thanks: { thankedList: number[]; isAllThank: boolean }]>;
  RESET_FARM_REWARDS: EventName;
  FARM_WATERING_REWARD: EventName<[reward: { item: number; stage: number }]>;
  FARM_VIEW_REFRESH: EventName<[reason?: "water" | "harvest"]>;
  FARM_LAND_TIP_UPDATE: EventName<[land: { isRipe: boolean; isOccupied: boolean }]>;
  FARM_CROP_TIP_UPDATE: EventName<
    [plot: { isOccupied: boolean; event: CropEventType; landPos: number; playerOwner: number }]
  >;
  SELECT_SEED_ITEM: EventName;
  FARM_SPEC_SEED: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends FarmEvents {}
}
