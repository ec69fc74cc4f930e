import { getFloorRewards } from "#scripts/game_data/rules/journey_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { getNowInSeconds, getStartTime } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { fightJourney } from "./arranged_fights";
import { enterRounds, toRoundsResponse } from "./round_fights";

const JOURNEY_ID = AppConst.WestJourneyId;
const { WestJourneyRewardsConfigData: levels } = tables;

/** `ActType` of the event, and its unlock key. */
const EVENT_TYPE = "DaNaoTianGong";
const [event] = tables.ActivityConfigData.getCfgsByType(EVENT_TYPE) ?? [];
/** Seconds from one start of the event to the next. */
const PERIOD_SECONDS = 60 * (event.RunTime + event.RestTime);

/** Starts the journey once it is unlocked, and again from the first level when its time is over. */
export function settle({ record }: Player) {
  if (!isUnlocked(record, EVENT_TYPE)) return;
  const { timeManger, DungeonMgr } = record;
  const { Records, MaxRecords } = DungeonMgr;
  if (getNowInSeconds() >= timeManger.westJourneyTime + PERIOD_SECONDS) {
    timeManger.westJourneyTime = getStartTime();
    const clearedLevels = (Records.get(JOURNEY_ID) ?? 1) - 1;
    MaxRecords.add(JOURNEY_ID, Math.max(clearedLevels, MaxRecords.get(JOURNEY_ID) ?? 0));
    Records.add(JOURNEY_ID, 1);
  }
}

export const handlers: Handlers = {
  WestJourneyFightResult({ record }) {
    const { Records, MaxRecords } = record.DungeonMgr;
    const level = Records.get(JOURNEY_ID) ?? 1;
    const row = levels.getOne(level);
    if (!row) throw new RequestError(Code.HighestLevel);
    enterRounds(record, JOURNEY_ID);
    const fight = fightJourney(record, level);
    if (fight.isWon) {
      Records.add(JOURNEY_ID, level + 1);
      give(record, getFloorRewards(row, MaxRecords.get(JOURNEY_ID) ?? 0));
      advanceQuests(record, "challenge_copy_chapter_count", 1, JOURNEY_ID);
    }
    return toRoundsResponse(fight);
  },
};
