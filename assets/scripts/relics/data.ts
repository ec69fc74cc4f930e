/** What the relics know without a screen. It has to be there when the game starts. */
import "./personal_remains";
import "./gamedata_remains";
import "./relic_way";
