import type { ComponentName } from "#engine/component";
import { prepareScreen } from "#scripts/client_core/screens/screens_ahead";
import { AppConst } from "#scripts/protocol/app_const";

const DUNGEON: ComponentName = "dungeon_result_window";
const LAND: ComponentName = "territory_fight_result_window";

/** Screens with the result, by kind of fight. */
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
 * Preloads the screens during the fight. If an update of the game removes them in the meantime, the old page
 * can still show the result before it reloads.
 */
export const prepareResult = (type: number) => resultScreens[type]?.forEach(prepareScreen);
