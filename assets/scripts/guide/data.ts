/* The data managers, which start with the game. */
import "./guide_manager";
