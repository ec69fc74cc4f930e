/** Data about mounts, and which ones the player has. */
import "./gamedata_mount";
