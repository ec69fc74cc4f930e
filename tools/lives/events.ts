import { loaded } from "#server/game/tables";
import type { Resident } from "./resident";

const CREAM = 11022045;
/** More doors, levels, blocks in a layer and lines on a board than any event has. */
const [DOORS, LEVELS, BLOCKS, LINES] = [40, 40, 60, 12];

const upTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

/** Plays the games of the current events, as long as the player can pay for them. */
export function playEvents(me: Resident) {
  me.during("castle of doors", () => openDoors(me));
  me.during("treasure dig", () => digTreasure(me));
  me.during("bingo", () => {
    for (const PlayCount of [10, 1]) me.repeats("ActBingoPlay", { PlayCount }, 500);
    for (const LineProgress of upTo(LINES))
      me.does("ActBingoGetProgressReward", { LineProgress, SelectItemId: 0 });
  });
  me.during("treasury", () => me.drawsAll("BaoKuDraw"));
  me.during("cake party", () => {
    me.does("BirthdayPartyFreeTake");
    if (me.has(CREAM)) me.does("BirthdayPartyBuildCake", { Count: me.has(CREAM) });
    for (const type of [0, 1, 2]) me.repeats("BirthdayPartyLevelTake", { type, Selects: [0, 0, 0] });
  });
  me.during("crossover", () => {
    for (const { ID: Version } of loaded.LinkageCardVersionConfigData ?? [])
      me.repeats("LinkageCardDraw", { Version });
  });
}

function openDoors(me: Resident) {
  if (!me.does("CujuMainInfo")) return;
  do {
    for (const index of upTo(LINES)) me.does("CujuSecReward", { index });
  } while (
    upTo(DOORS).some((door) => me.does("CujuOpenGrid", { index: door - 1 })) ||
    me.does("CujuInNextLevel")
  );
  me.does("CujuProgressAward");
}

function digTreasure(me: Resident) {
  const SelectItemIds = [0, 0, 0];
  while (me.does("OpenTreasureHunt")) {
    for (const block of upTo(BLOCKS)) me.does("OpreationTreasureHunt", { BlockId: block - 1 });
    if (!upTo(LEVELS).some((level) => me.does("GetTreasureHuntRewards", { level, SelectItemIds }))) break;
  }
  for (const total of upTo(LEVELS)) me.does("GetTreasureHuntTotalRewards", { total, SelectItemIds });
}
