import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { fightMountTrial } from "./arranged_fights";
import { enterRounds, toRoundsResponse } from "./round_fights";

const TRIAL_ID = AppConst.DungeonMountId;
const { DungeonMountConfigData: levels } = tables;

export const handlers: Handlers = {
  MountJourneyFightResult({ record }, { DungeonMountLevel }) {
    const level = requireInteger(DungeonMountLevel);
    const { Records, MaxRecords } = record.DungeonMgr;
    const reachedLevel = Records.get(TRIAL_ID) ?? 1;
    const row = levels.getOne(level);
    if (!row || level > reachedLevel) throw new RequestError(Code.IllegalParameter);
    enterRounds(record, TRIAL_ID);
    const fight = fightMountTrial(record, level);
    if (fight.isWon) {
      const isFirst = level > (MaxRecords.get(TRIAL_ID) ?? 0);
      give(record, parseItems(isFirst ? row.MountFirstReward : row.MountPassReward));
      if (isFirst) MaxRecords.add(TRIAL_ID, level);
      if (level === reachedLevel && levels.getOne(level + 1)) Records.add(TRIAL_ID, level + 1);
      advanceQuests(record, "challenge_copy_chapter_count", 1, TRIAL_ID);
    }
    return toRoundsResponse(fight);
  },
};
