import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

/** State of a block. */
export enum BoxClick {
  Normal = 1,
  /** The block was dug away. */
  Clicked = 2,
}

/** Result of digging one block. */
export interface DigResult {
  blockId: number;
  /** Key of the treasure that is uncovered now; undefined or 0 for none. */
  treasureId?: number | string;
  reward?: unknown;
}

@regSysConfig("DigTreasureData")
class DigTreasureSettings {
  /** 0 disables the event. */
  isEnabledDigTreasure = 1;
}

@regEvent("DigTreasureData")
class DigTreasureEvents {
  TREASURE_UPDATE_TOTAL_REWARD: EventName;
  /** A block was dug. Without a result, the layer is cleared and all blocks disappear. */
  TREASURE_CLICKED_BOX: EventName<[result?: DigResult]>;
  TREASURE_UPDATE_NEXT_LEVEL: EventName;
  TREASURE_RECEIVE_TOTAL_REWARD: EventName;
  TREASURE_CLOSE_LEVEL_REWARD: EventName<[claim: { level: number }]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends DigTreasureSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends DigTreasureEvents {}
}
