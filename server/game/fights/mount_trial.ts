import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { fightMountTrial } from "./arranged_fights";
import { enterRounds, roundsResponse } from "./round_fights";

const TRIAL = AppConst.DungeonMountId;
const { DungeonMountConfigData: levels } = tables;

export const handlers: Handlers = {
  MountJourneyFightResult({ record }, { DungeonMountLevel }) {
    const level = requireInteger(DungeonMountLevel);
    const { Records, MaxRecords } = record.DungeonMgr;
    const reached = Records.get(TRIAL) ?? 1;
    const row = levels.getOne(level);
    if (!row || level > reached) throw new RequestError(Code.IllegalParameter);
    enterRounds(record, TRIAL);
    const fight = fightMountTrial(record, level);
    if (fight.isWon) {
      const isFirst = level > (MaxRecords.get(TRIAL) ?? 0);
      give(record, parseItems(isFirst ? row.MountFirstReward : row.MountPassReward));
      if (isFirst) MaxRecords.add(TRIAL, level);
      if (level === reached && levels.getOne(level + 1)) Records.add(TRIAL, level + 1);
      advanceQuests(record, "challenge_copy_chapter_count", 1, TRIAL);
    }
    return roundsResponse(fight);
  },
};
