import type { ComponentName } from "#engine/component";
import { preloadScreen } from "#scripts/client_core/screens/preload_screen";
import { AppConst } from "#scripts/protocol/app_const";

const DUNGEON_WINDOW: ComponentName = "dungeon_result_window";
const LAND_WINDOW: ComponentName = "territory_fight_result_window";

/** Screens with the result, by kind of fight. */
const resultScreens: Partial<Record<number, readonly ComponentName[]>> = {
  [AppConst.DungeonTypeBossRush]: [DUNGEON_WINDOW],
  [AppConst.DungeonTypeCoin]: [DUNGEON_WINDOW],
  [AppConst.DungeonTypeRemains]: [DUNGEON_WINDOW],
  [AppConst.DungeonTypeLamp]: ["dungeon_result_window2"],
  [AppConst.GuildBossType]: ["guild_boss_win_window"],
  [AppConst.ArenaPVPType]: ["arena_pvp_result_window"],
  [AppConst.DomainFight]: [LAND_WINDOW],
  [AppConst.DomainBBQSmall]: [LAND_WINDOW],
  [AppConst.DomainBBQMiddle]: [LAND_WINDOW],
  [AppConst.DomainBBQBig]: [LAND_WINDOW],
  [AppConst.WestJourney]: ["tiangong_fight_result_win", "tiangong_fight_result_lose"],
  [AppConst.WorldBossType]: ["worldboss_result_window"],
};

/**
 * Preloads the screens that show the result of a fight of this kind. If an update of the game removes their
 * files during the fight, the running version can still show the result before it reloads.
 */
export const preloadResultScreens = (type: number) => resultScreens[type]?.forEach(preloadScreen);
