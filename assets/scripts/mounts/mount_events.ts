import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("GameDataMount")
class MountSettings {
  /** Off, mounts are closed everywhere. */
  Mount = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends MountSettings {}
}

/** What the pages of the mount window tell each other. */
@regEvent("GameDataMountEvent")
class MountEvents {
  /** A senior mount was chosen on the page of the skill slots. */
  MOUNT_EQUIP_ITEM_SELECT: EventName<[mountId: number]>;
  /** A skill slot was chosen there. */
  MOUNT_EQUIP_BATTLE_SELECT: EventName<[type: number]>;
  /** Another mount, or none, is in the slot. */
  MOUNT_EQUIP_BATTLE_UPDATE: EventName<[type: number]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MountEvents {}
}
