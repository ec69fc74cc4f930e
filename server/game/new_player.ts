import type { GamePlayerProp } from "#scripts/entity/player_prop_records";
import { getPlayerProp } from "#scripts/entity/player_props";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { FIRST_STAGE_ID } from "#scripts/game_data/rules/new_player_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop, getOrCreateStack } from "./bag";
import { midnightBefore, seconds } from "./days";
import { setLineup } from "./fights/lineups";
import { getDefaultName } from "./inhabitants/names";
import { COIN } from "./items";
import { sendMail, WELCOME_MAIL } from "./mail";
import type { Player } from "./player";
import type { Players } from "./players";
import { isUpgradable, propertyNames } from "./properties";
import { restartQuestPool } from "./quest_progress";
import { randomInteger } from "./random";

const MAIN_QUEST_POOL = 3;
const SUMMON_POOLS = [1, 2, 3];
const BLESSINGS = [1, 2, 3];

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
  record.RandomSeed = randomInteger(1, 0xffff_ffff);
  record.timeManger.CreateTime = seconds();
  // Count the server's age in days from midnight, no matter at what time it was opened.
  record.UgcManager.serverOpenTime = 1000 * midnightBefore(Math.floor(players.opened / 1000));
  record.HookRewardManger.GoldGetRewardTime = seconds();

  record.CurProgress = FIRST_STAGE_ID;
  record.CurProgressLoop = 0;
  record.MaxProgress = FIRST_STAGE_ID;
  record.GuideMgr.ID = 0;
  record.GuideMgr.Data = "{}";

  for (const name of propertyNames.filter(isUpgradable))
    (getPlayerProp(record, name) as GamePlayerProp).Level = 1;
  addGloop(record, FIRST_GLOOP_ID);
  setLineup(record, AppConst.MainFieldType, [FIRST_GLOOP_ID]);
  getOrCreateStack(record, COIN);
  for (const pool of SUMMON_POOLS) record.DrawManager.getOrCreate(pool, { level: 1 });
  for (const id of BLESSINGS) record.BlessMgr.CurrBless.getOrCreate(id, { ID: id, Level: 1 });
  restartQuestPool(record, MAIN_QUEST_POOL);
  sendMail(player, WELCOME_MAIL);
  return player;
}
