/** The data managers of the arena, without its screens. They have to load when the game starts. */
import "./gamedata_pvp_arena";
import "./pvp_data";
