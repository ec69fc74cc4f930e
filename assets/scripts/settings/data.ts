/* The data managers, which start with the game. */
import "./gamedata_questionnaire";
import "./gamedata_ttsidebar";
import "./mark_data";
import "./power_saving_control";
