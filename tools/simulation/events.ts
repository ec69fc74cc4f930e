import { loadedTables } from "#server/game/tables";
import type { AutoPlayer } from "./auto_player";

const CREAM_ID = 11022045;
/** Maximum number of doors that an event can have. */
const MAX_DOORS = 40;
/** Maximum number of levels that an event can have. */
const MAX_LEVELS = 40;
/** Maximum number of blocks in a layer. */
const MAX_BLOCKS = 60;
/** Maximum number of lines on a board. */
const MAX_LINES = 12;

const getNumbersUpTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

/** Plays the games of the current events, as long as the player can pay for them. */
export function playEvents(me: AutoPlayer) {
  me.trackGains("castle of doors", () => openDoors(me));
  me.trackGains("treasure dig", () => digTreasure(me));
  me.trackGains("bingo", () => {
    for (const PlayCount of [10, 1]) me.repeatRequest("ActBingoPlay", { PlayCount }, 500);
    for (const LineProgress of getNumbersUpTo(MAX_LINES))
      me.tryRequest("ActBingoGetProgressReward", { LineProgress, SelectItemId: 0 });
  });
  me.trackGains("treasury", () => me.drawAll("BaoKuDraw"));
  me.trackGains("cake party", () => {
    me.tryRequest("BirthdayPartyFreeTake");
    if (me.getItemCount(CREAM_ID))
      me.tryRequest("BirthdayPartyBuildCake", { Count: me.getItemCount(CREAM_ID) });
    for (const type of [0, 1, 2]) me.repeatRequest("BirthdayPartyLevelTake", { type, Selects: [0, 0, 0] });
  });
  me.trackGains("crossover", () => {
    for (const { ID: Version } of loadedTables.LinkageCardVersionConfigData ?? [])
      me.repeatRequest("LinkageCardDraw", { Version });
  });
}

function openDoors(me: AutoPlayer) {
  if (!me.tryRequest("CujuMainInfo")) return;
  do {
    for (const index of getNumbersUpTo(MAX_LINES)) me.tryRequest("CujuSecReward", { index });
  } while (
    getNumbersUpTo(MAX_DOORS).some((door) => me.tryRequest("CujuOpenGrid", { index: door - 1 })) ||
    me.tryRequest("CujuInNextLevel")
  );
  me.tryRequest("CujuProgressAward");
}

function digTreasure(me: AutoPlayer) {
  const SelectItemIds = [0, 0, 0];
  while (me.tryRequest("OpenTreasureHunt")) {
    for (const block of getNumbersUpTo(MAX_BLOCKS))
      me.tryRequest("OpreationTreasureHunt", { BlockId: block - 1 });
    if (
      !getNumbersUpTo(MAX_LEVELS).some((level) =>
        me.tryRequest("GetTreasureHuntRewards", { level, SelectItemIds }),
      )
    )
      break;
  }
  for (const total of getNumbersUpTo(MAX_LEVELS))
    me.tryRequest("GetTreasureHuntTotalRewards", { total, SelectItemIds });
}
