import { AppConst } from "#scripts/protocol/app_const";

/** What has to be unlocked before a dungeon lets anybody in. */
export const dungeonLocks: Readonly<Record<number, string | undefined>> = {
  [AppConst.DungeonTypeBossRushId]: "DungeonBoss",
  [AppConst.DungeonTypeCoinId]: "DungeonCoin",
  [AppConst.DungeonTypeRemainsId]: "DungeonVillage",
  [AppConst.DungeonTypeLampId]: "DungeonLampCaseA",
  [AppConst.DungeonMountId]: "DungeonMount",
  [AppConst.WorldBossId]: "DungeonWorldBoss",
  [AppConst.WestJourneyId]: "DaNaoTianGong",
};
