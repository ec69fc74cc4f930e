import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";

/** Dungeons with an entrance window of their own. The others share one. */
const ENTRANCE_WINDOWS: Readonly<
  Record<number, "mount_detail_window" | "worldboss_detail_window" | undefined>
> = {
  [AppConst.DungeonMountId]: "mount_detail_window",
  [AppConst.WorldBossId]: "worldboss_detail_window",
};

export const openDungeonEntrance = (id: number) =>
  openWindow(ENTRANCE_WINDOWS[id] ?? "dungeon_detail_window", { id });
