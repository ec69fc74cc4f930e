import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, type NotifierCenter } from "#scripts/client_core/events/notifier";
import { ModuleBaseClass } from "./module_base";

/**
 * The services on `core`. The file that defines a service also declares its type:
 *
 *     declare module "./core_module" {
 *       interface CoreServices {
 *         I18N: I18NClass;
 *       }
 *     }
 */
export interface CoreServices {
  Notifier: NotifierCenter;
}

/** Root of the framework. It starts all services, and others look them up here by name. */
export class ClientCore extends ModuleBaseClass<CoreServices> {
  constructor() {
    // Created before anything else listens to the boot, so that the services start before the game's data
    // managers.
    super({ name: "ClientCore", initStartEvent: FrameEvent.SYS_START_BOOT });
  }

  override onModuleInitStart() {
    super.onModuleInitStart();
    this.onModuleInitEnd();
    Notifier.trigger(FrameEvent.SYS_BOOT_SUCCESS);
  }
}

export const core = new ClientCore() as ClientCore & Readonly<CoreServices>;

core.setModule("Notifier", Notifier);
