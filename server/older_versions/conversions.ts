import type { Feature } from "#server/game/handler";
import * as adventurerPoints from "./adventurer_points";
import * as championshipRivals from "./championship_rivals";
import * as formerPrices from "./former_prices";
import * as loneDefenders from "./lone_defenders";
import * as raceRounds from "./race_rounds";
import * as roundedSums from "./rounded_sums";
import * as spareCostumes from "./spare_costumes";
import * as starBonus from "./star_bonus";
import * as tokenChests from "./token_chests";

/**
 * Features that convert what older versions have stored for a player, at the player's next login. Each file names the
 * first version that doesn't need it: delete the file once nobody returns who last played in an earlier one.
 */
export const conversions: readonly Feature[] = [
  adventurerPoints,
  championshipRivals,
  formerPrices,
  loneDefenders,
  raceRounds,
  roundedSums,
  spareCostumes,
  starBonus,
  tokenChests,
];
