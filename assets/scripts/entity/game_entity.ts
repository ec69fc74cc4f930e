import { setRecordClasses } from "./record";
import * as GameEntity from "./record_classes";

setRecordClasses(GameEntity);

/** All record classes by name. Several share their name with a data manager, so they keep a namespace of their own. */
export { GameEntity };
