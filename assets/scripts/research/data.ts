/** Data manager of the laboratory, without UI. It has to exist when the game starts. */
import "./gamedata_research";
