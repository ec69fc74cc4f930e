/** What the game knows of the world boss without a screen. */
import "./gamedata_worldboss";
