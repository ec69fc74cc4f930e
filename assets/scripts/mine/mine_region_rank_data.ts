import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequest } from "#scripts/protocol/send_request";

@regSysConfig("MineRegionRankData")
class RegionSettings {
  /** Number of the window's music; 0 keeps the music of the hall. */
  MineRegionBGM = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends RegionSettings {}
}

export enum MilestoneType {
  Own = 1,
  Nation = 2,
}

/** The player's location according to the location service. */
interface Location {
  ok?: number;
  province?: string;
}

const notifyBadge = () => Notifier.trigger(GameEventType.MINE_RAND_REDDOT_UPDATE);

/** Event in which players dig for their home region. */
export class _MineRegionRankData extends ActivityData {
  override activityType = ActivityType.MINE_REGION_RANK;
  override lock = SystemTargetType.MINE_REGION_RANK;

  override init() {
    super.init();
    for (const field of [
      "Version",
      "PersonStatus",
      "MineCount",
      "DayMineCount",
      "WholeNationStatus",
    ] as const)
      register_handler("RegionManager", field, () => {
        Notifier.trigger(GameEventType.MINE_REGION_RANK_UPDATE);
        notifyBadge();
      });
  }

  override initData() {
    super.initData();
    void this.uploadCityData();
  }

  override onActOpenStateChange() {
    notifyBadge();
  }

  async uploadCityData() {
    const land = await this.getLoginRegion();
    if (land) await sendRequest("Up_Load_City", { City: land.ID });
  }

  /** Returns the player's home region, or the last one in the table if it is unknown. */
  async getLoginRegion() {
    const lands = Object.values(ConfigLoad.ProvinceConfigData.getAll());
    const { ok, province } = await requestLocation();
    const isHome = (name: string) => province?.includes(name) || province?.includes(I18N.getCfgString(name));
    return (ok === 1 && province && lands.find(({ name }) => isHome(name))) || lands.at(-1);
  }

  override isRed() {
    if (!this.isOpen()) return false;
    const { MineCount, PersonStatus } = GameDataPlayer.getGamePlayer().RegionMgr;
    const rows = ConfigLoad.KuangShanACTConfigData.getCfgByType(MilestoneType.Own);
    const next = rows.findIndex(({ Depth }) => Depth > MineCount);
    const reached = next < 0 ? rows : rows.slice(0, next);
    return reached.some(({ ID }) => !PersonStatus.get(ID));
  }
}

function requestLocation() {
  const savedLocation = core.SDK.ipLocInfo as Location | undefined;
  if (savedLocation && Object.keys(savedLocation).length > 0) return Promise.resolve(savedLocation);
  return new Promise<Location>((resolve) => {
    HTTP.request(SystemInfo.IPLocUrl, {
      onSuccess: (location?: Location) => resolve(location ?? {}),
      onFail: () => resolve({}),
    });
  });
}

export const MineRegionRankData = new _MineRegionRankData();

bus.setModule("MineRegionRankData", MineRegionRankData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    MineRegionRankData: _MineRegionRankData;
  }
}
