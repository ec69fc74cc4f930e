import { BusinessModuleCreate } from "#scripts/client_core/modules/business";
import { FightEventType } from "./fight_events";

/** The fight's module, for access by name. */
class FightClass extends BusinessModuleCreate("Fight") {
  readonly EventType = FightEventType;
}

export const Fight = FightClass.initInstance(FightClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Fight: FightClass;
  }
}
