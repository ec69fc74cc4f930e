/* The data managers, which start with the game. */
import "./gamedata_artifact";
import "./gamedata_artifact_forge";
