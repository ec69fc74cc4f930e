import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import {
  ActClientConfig,
  type BannerEntry,
  type BannerRecord,
  type BannerRow,
  callHandler,
} from "#scripts/commons/events/act_client_config";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityType, GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

/** Events with a single banner, even if several of their rows are open. */
export const ActShowOneConfig: readonly string[] = [ActivityType.UltimateAdventurer];

@regSysConfig("BannerListData")
class BannerSwitches {
  bannerlist = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends BannerSwitches {}
}

/**
 * The running events, each shown as a banner. There are two lists of them, with separate buttons in the hall.
 * The code calls them tabs, and `Type` of an event is the number of its tab.
 */
export class BannerListDataClass extends ActivityData {
  override lock = SystemTargetType.Banner_List;

  override initData() {}

  onActOpenStateChange() {}

  override canShowEntrance() {
    return this.canShowTypeEntrance(0);
  }

  canShowTypeEntrance(tab: number) {
    return Number(SystemInfo.bannerlist) === 1 && this.isUnLock() && this.getValidActivitys(tab).length > 0;
  }

  /** Returns the banners of a tab, in the order of their IDs. The New Server Race comes last. */
  getValidActivitys(tab = 0): BannerEntry[] {
    const all = Object.values(ConfigLoad.ActivityConfigData.getAll());
    const rows = all.filter((row) => row.Type === tab && isShown(row));
    const isFirst = (row: BannerRow) => rows.find(({ ActType }) => ActType === row.ActType) === row;
    const shownRows = rows.filter((row) => !ActShowOneConfig.includes(row.ActType) || isFirst(row));
    const champion = findChampionRow(tab);
    return [...shownRows, ...(champion ? [champion] : [])].map((row) => ({
      ...row,
      ...(ActClientConfig.get(row.ActType) as BannerRecord),
    }));
  }

  /** Sorts by priority. The calendar of events comes first if it has a badge, otherwise last. */
  getSoreList(entries: readonly BannerEntry[]) {
    const getSortKey = ({ ActType, red_dot_key = "" }: BannerEntry) => {
      if (ActType !== ActivityType.ActivityPreview) return 1;
      return RedDotSystem.getInstance().getRedDot(red_dot_key) ? 0 : 2;
    };
    return entries.toSorted((a, b) => getSortKey(a) - getSortKey(b) || a.Priority - b.Priority);
  }
}

function isShown(row: BannerRow) {
  const record = ActClientConfig.get(row.ActType);
  return record !== undefined && Boolean(callHandler(record.show_cb, row.ID, row));
}

function findChampionRow(tab: number) {
  const { EventId, Version } = GameDataPlayer.getGamePlayer().ProgressChampionMgr;
  if (!GF.bFuncOpen(GlobalCfgId.COMPRESS_CHAMPION) || EventId <= 0 || Version <= 0) return undefined;
  return Object.values(ConfigLoad.ProgressChampionConfigData.getAll()).find(
    (row) => row.ActGroup === EventId && row.ActRound === Version && row.Type === tab && isShown(row),
  );
}

export const BannerListData = new BannerListDataClass();

bus.setModule("BannerListData", BannerListData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    BannerListData: BannerListDataClass;
  }
}
