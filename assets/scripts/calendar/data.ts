/* The calendar's data manager, which starts with the game. */
import "./activity_preview_data";
