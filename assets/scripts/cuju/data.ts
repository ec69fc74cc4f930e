/** The data manager of the castle of doors, without its screens. */
import "./cuju_data";
