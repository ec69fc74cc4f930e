/** The data manager of the Sky City, without its screens. */
import "./cuju_data";
