/** What the talents know without a screen. It has to be there when the game starts. */
import "./gamedata_mastery";
