import type { ComponentName } from "#engine/component";
import { prepareScreen } from "#scripts/client_core/screens/screens_ahead";
import { AppConst } from "#scripts/protocol/app_const";

const DUNGEON: ComponentName = "dungeon_result_window";
const LAND: ComponentName = "territory_fight_result_window";

/** By kind of fight, what tells how it went. */
const resultScreens: Partial<Record<number, readonly ComponentName[]>> = {
  [AppConst.DungeonTypeBossRush]: [DUNGEON],
  [AppConst.DungeonTypeCoin]: [DUNGEON],
  [AppConst.DungeonTypeRemains]: [DUNGEON],
  [AppConst.DungeonTypeLamp]: ["dungeon_result_window2"],
  [AppConst.GuildBossType]: ["guild_boss_win_window"],
  [AppConst.ArenaPVPType]: ["arena_pvp_result_window"],
  [AppConst.DomainFight]: [LAND],
  [AppConst.DomainBBQSmall]: [LAND],
  [AppConst.DomainBBQMiddle]: [LAND],
  [AppConst.DomainBBQBig]: [LAND],
  [AppConst.WestJourney]: ["tiangong_fight_result_win", "tiangong_fight_result_lose"],
  [AppConst.WorldBossType]: ["worldboss_result_window"],
};

/**
 * Fetched while the fight goes on: a new version of the game that comes meanwhile takes these screens away, and an old
 * page still shows what the fight has brought before it starts anew.
 */
export const prepareResult = (type: number) => resultScreens[type]?.forEach(prepareScreen);
