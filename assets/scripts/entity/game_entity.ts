import { setRecordClasses } from "./record";
import * as GameEntity from "./record_classes";

setRecordClasses(GameEntity);

/** All record classes by name. In a namespace, because some share their name with a data manager. */
export { GameEntity };
