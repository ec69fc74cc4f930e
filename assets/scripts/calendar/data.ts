/* The data manager, which starts with the game. */
import "./activity_preview_data";
