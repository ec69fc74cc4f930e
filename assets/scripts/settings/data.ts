/* The data managers, which start with the game. */
import "./gamedata_decorate";
import "./gamedata_questionnaire";
import "./gamedata_subscribe";
import "./gamedata_ttsidebar";
