/** What the arena knows without a screen. It has to be there when the game starts. */
import "./gamedata_pvp_arena";
import "./pvp_data";
