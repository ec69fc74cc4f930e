/* The rules of the dungeons, which load with the tables. */
import "./dungeon_list_data";
