/** Data manager of the pacts, without UI. It has to exist when the game starts. */
import "./gamedata_contract";
