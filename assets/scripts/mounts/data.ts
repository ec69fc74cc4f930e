/** What mounts there are, and which the player has. */
import "./gamedata_mount";
