import { core } from "#scripts/client_core/modules/core_module";
import { AgencyGameObjectMap, type MapHandler } from "./obs_agency_gameobject";
import { initRecords, type PathReader, type UpdaterRegistration } from "./obs_agency_gameobject_proto";

/**
 * Connects data binding to the player's record, whose classes are in a folder that can't be imported here.
 */
class OBS {
  initGameObjectProto(reader: PathReader, registration: UpdaterRegistration) {
    initRecords(reader, registration);
  }

  /** Sets the functions that observe the entries of the record's maps. */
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
