import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GameDataMount")
class MountSettings {
  /** Whether mounts are available at all. */
  Mount = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends MountSettings {}
}

/** Events between the pages of the mount window. */
@regEvent("GameDataMountEvent")
class MountEvents {
  /** A senior mount was selected on the page with the skill slots. */
  MOUNT_EQUIP_ITEM_SELECT: EventName<[mountId: number]>;
  /** A skill slot was selected on the page with the skill slots. */
  MOUNT_EQUIP_BATTLE_SELECT: EventName<[type: number]>;
  /** The mount in a skill slot has changed. */
  MOUNT_EQUIP_BATTLE_UPDATE: EventName<[type: number]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MountEvents {}
}
