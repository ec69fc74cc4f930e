import type { GamePlayerProp } from "#scripts/entity/player_prop_records";
import { getPlayerProp } from "#scripts/entity/player_props";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { FIRST_STAGE_ID } from "#scripts/game_data/rules/new_player_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop, getOrCreateStack } from "./bag";
import { getMidnightBefore, getNowInSeconds } from "./days";
import { setLineup } from "./fights/lineups";
import { getDefaultName } from "./inhabitants/names";
import { COIN_ID } from "./items";
import { sendMail, WELCOME_MAIL_ID } from "./mail";
import type { Player } from "./player";
import type { Players } from "./players";
import { isUpgradable, propertyNames } from "./properties";
import { restartQuestPool } from "./quest_progress";
import { rollInteger } from "./random";

const MAIN_QUEST_POOL_ID = 3;
const SUMMON_POOL_IDS = [1, 2, 3];
const BLESSING_IDS = [1, 2, 3];

/**
 * Creates a new player with everything that they start with. Derived values are computed with the next
 * change.
 */
export function createPlayer(players: Players, userId: number): Player {
  const player = players.create(userId);
  const { record } = player;
  record.AccountUid = userId;
  record.ServerId = 1;
  record.StringPropMgr.nick = getDefaultName(userId);
  record.RandomSeed = rollInteger(1, 0xffff_ffff);
  record.timeManger.CreateTime = getNowInSeconds();
  // Count the server's age in days from midnight, no matter at what time it was opened.
  record.UgcManager.serverOpenTime = 1000 * getMidnightBefore(Math.floor(players.openedAt / 1000));
  record.HookRewardManger.GoldGetRewardTime = getNowInSeconds();

  record.CurProgress = FIRST_STAGE_ID;
  record.CurProgressLoop = 0;
  record.MaxProgress = FIRST_STAGE_ID;
  record.GuideMgr.ID = 0;
  record.GuideMgr.Data = "{}";

  for (const name of propertyNames.filter(isUpgradable))
    (getPlayerProp(record, name) as GamePlayerProp).Level = 1;
  addGloop(record, FIRST_GLOOP_ID);
  setLineup(record, AppConst.MainFieldType, [FIRST_GLOOP_ID]);
  getOrCreateStack(record, COIN_ID);
  for (const pool of SUMMON_POOL_IDS) record.DrawManager.getOrCreate(pool, { level: 1 });
  for (const id of BLESSING_IDS) record.BlessMgr.CurrBless.getOrCreate(id, { ID: id, Level: 1 });
  restartQuestPool(record, MAIN_QUEST_POOL_ID);
  sendMail(player, WELCOME_MAIL_ID);
  return player;
}
