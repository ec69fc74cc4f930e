import { core } from "#scripts/client_core/modules/core_module";
import { AgencyGameObjectMap, type MapHandler } from "./obs_agency_gameobject";
import { initRecords, type PathReader, type UpdaterRegistration } from "./obs_agency_gameobject_proto";

/** Connects the data binding to the player's record, whose classes belong to a later folder. */
class OBS {
  initGameObjectProto(reader: PathReader, registration: UpdaterRegistration) {
    initRecords(reader, registration);
  }

  /** For binding to the entries of its maps. */
  initGameObject(register: MapHandler, unregister: MapHandler) {
    AgencyGameObjectMap.initHandler(register, unregister);
  }
}

export const Obs = new OBS();

core.setModule("Obs", Obs);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Obs: OBS;
  }
}
