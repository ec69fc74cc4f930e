import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { getMonthDayFormat } from "#scripts/client_core/texts/month_and_day";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FARMTYPE, FarmSetting, getFarmLevel, PLOT_IDS, SeedType } from "#scripts/game_data/rules/farm_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { Crop, CropLog } from "./farm_events";

const TAG = "[GameDataFarm]";

/** The special plot, where eggs hatch and animals grow. Both fields are missing while it is empty. */
export interface SpecialLand {
  growcfg?: TableRow<"FarmGrowConfigData">;
  cropInfo?: Crop;
}

export interface Plot {
  growCfg?: TableRow<"FarmCropConfigData">;
  cropInfo?: Crop;
}

interface SeedStack {
  ID: number;
  cnt: number;
}

const parseStacks = (items: string | readonly string[]) => parseItems(items).filter(({ itemId }) => itemId);

/** Looks up farm data in the tables and in the player's record. */
export class FarmLookups {
  /** The special plot of the farm that was read last, as the only entry. Empty until a farm has been read. */
  protected landList: SpecialLand[] = [];
  protected cropLandList: Plot[] = [];

  get landInfo(): readonly SpecialLand[] {
    return this.landList;
  }

  farmTypeCheck(playerId: number) {
    if (playerId === core.UserInfo.playerId) return FARMTYPE.Self;
    return getFeature("FriendsMgr").isMyFriend(playerId) ? FARMTYPE.Friends : FARMTYPE.Other;
  }

  /** Whether the game can be shared on this platform. */
  bWxPlatform() {
    return core.Frame.IsWechatPlatform() || core.Frame.IsNativePlatform() || DEBUG_MODEL;
  }

  getLandList(crops: GameObjectMap<Crop>) {
    const special: SpecialLand = {};
    const plots: Plot[] = PLOT_IDS.map(() => ({}));
    for (const cropInfo of crops.values()) {
      const seed = this.getSeedConfigById(cropInfo.CropSeedId);
      if (!seed) {
        Log.e(TAG, `FarmSeedConfig 表里 没有此${cropInfo.CropSeedId}ID的 配置`);
      } else if (seed.type === SeedType.Special) {
        const { CropId, Exp } = cropInfo;
        const growcfg = ConfigLoad.FarmGrowConfigData.getLevelCfgByFruitIDAndExp(CropId, Exp);
        Object.assign(special, { growcfg, cropInfo });
      } else {
        plots[cropInfo.PlotId] = { growCfg: this.getCropInfo(cropInfo.CropId), cropInfo };
      }
    }
    this.landList = [special];
    this.cropLandList = plots;
    return { landList: this.landList, cropLandList: plots };
  }

  getCropSpine(cropId: number, level: number) {
    const row = ConfigLoad.FarmGrowConfigData.getCfgByFruitIDAndLevel(cropId, level);
    if (row) return `animation/farm/${row.image}`;
    Log.e(TAG, `error ${cropId} cfg is null`);
    return undefined;
  }

  getSeedConfigById(seedId: number) {
    return ConfigLoad.FarmSeedConfigData.getOne(seedId);
  }

  getCropInfo(cropId: number) {
    return ConfigLoad.FarmCropConfigData.getOne(cropId);
  }

  getEventInfo(eventId: number) {
    return ConfigLoad.FarmCropEventConfigData.getOne(eventId);
  }

  getCropDesTip(seedId: number) {
    return { ID: seedId, incomeList: parseStacks(this.getSeedConfigById(seedId)?.income ?? "") };
  }

  /** Seeds of this type that the player has. */
  getSeedList(type: number): SeedStack[] {
    const seeds = Object.values(ConfigLoad.FarmSeedConfigData.getAll()).filter((seed) => seed.type === type);
    return seeds.map(({ ID }) => ({ ID, cnt: GameDataPlayer.getItemCount(ID) })).filter(({ cnt }) => cnt);
  }

  getOutputList(cropId: number) {
    const { rRewards = [], sRewards = [] } = this.getCropInfo(cropId) ?? {};
    return parseStacks([...rRewards, ...sRewards]);
  }

  getFarmLevel() {
    const item = ConfigLoad.GlobalConfigData.getInt(FarmSetting.ExperienceItem);
    return getFarmLevel(ConfigLoad.FarmLevelConfigData, GameDataPlayer.getItemCount(item));
  }

  /** Returns the log's entries, newest first. */
  getLogList(logs: GameObjectMap<CropLog>) {
    return [...logs.values()].sort((a, b) => b.OperateTime - a.OperateTime);
  }

  getTimeStr(time: number) {
    const isToday = ServerTime.isSameDayStampS(time / 1000);
    return ServerTime.formatTime(isToday ? "hh:mm" : `${getMonthDayFormat("-")} hh:mm`, new Timestamp(time));
  }

  /** Items in a log entry. */
  getRewardList(packed?: Uint8Array) {
    if (!packed?.length) return [];
    const items = new GameObjectMap<InstanceType<typeof GameEntity.GameItem>>(GameEntity.GameItem);
    items.MsgReadFromBuffer(packed);
    return [...items.values()];
  }
}
