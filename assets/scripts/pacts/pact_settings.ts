import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("ContractModuleClass")
class PactSettings {
  /** If 1, the player has to confirm a signing that may replace a good attribute. */
  contractRefineConfirm = 1;
}

@regEvent("ContractModuleClass")
class PactEvents {
  /** The attributes of a page have changed. */
  CONTRACT_REFINE: EventName;
  /** Auto-sign has started or stopped. */
  CONTRACT_AUTO_REFINE: EventName;
  CONTRACT_LOCK: EventName;
  /** Another page has been unlocked. */
  CONTRACT_SYSTEM_UNLOCK: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PactSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends PactEvents {}
}
