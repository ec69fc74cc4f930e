import { AppConst } from "#scripts/protocol/app_const";

/**
 * Row of `GlobalConfigData` that says whether cleared levels can be swept, which gives their rewards without
 * a fight.
 */
export const SWEEP_ENABLED_ROW = 11206;

export const unlockKeyByDungeonId: Readonly<Record<number, string | undefined>> = {
  [AppConst.DungeonTypeBossRushId]: "DungeonBoss",
  [AppConst.DungeonTypeCoinId]: "DungeonCoin",
  [AppConst.DungeonTypeRemainsId]: "DungeonVillage",
  [AppConst.DungeonTypeLampId]: "DungeonLampCaseA",
  [AppConst.DungeonMountId]: "DungeonMount",
  [AppConst.WorldBossId]: "DungeonWorldBoss",
  [AppConst.WestJourneyId]: "DaNaoTianGong",
};
