/** Data of the world boss that is needed without its screens. */
import "./gamedata_worldboss";
