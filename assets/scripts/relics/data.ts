/** Data managers of the relics, without UI. They have to exist when the game starts. */
import "./personal_remains";
import "./gamedata_remains";
import "./relic_way";
