/* The data managers, which start with the game. */
import "./gamedata_guild_mastery";
import "./gamedata_guild";
