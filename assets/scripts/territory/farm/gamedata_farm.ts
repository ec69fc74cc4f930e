import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { getMonthDayFormat } from "#scripts/client_core/texts/month_and_day";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEntity } from "#scripts/entity/game_entity";
import { type GameMap, GameObjectMap } from "#scripts/entity/game_map";
import { type SentSnapshot, type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FARMTYPE, FarmSetting, getFarmLevel, PLOT_IDS, SeedType } from "#scripts/game_data/rules/farm_rules";
import { showRewards } from "#scripts/game_data/show_rewards";
import { SystemLock } from "#scripts/game_data/systemLock";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { OUTDATED_LAND_CODES } from "../territory_const";
import "./farm_events";
import type { Crop, CropLog, Farm } from "./farm_events";

/** Growth stage of a crop on a plot. It selects the crop's image. */
export enum CropGrowState {
  Sprout = 1,
  GrowHalf = 2,
  GrowFinsh = 3,
}

export interface Plot {
  growCfg?: TableRow<"FarmCropConfigData">;
  cropInfo?: Crop;
}

/** The special plot, where eggs hatch and animals grow. Both fields are missing while it is empty. */
export interface SpecialLand {
  growcfg?: TableRow<"FarmGrowConfigData">;
  cropInfo?: Crop;
}

/** Reward for a growth stage of an animal, or for its harvest. */
export interface StageReward {
  itemId: string;
  cnt: string;
  /** Growth at which the animal yields the reward, from 0 to 1 (fully grown). */
  progress: number;
  cfg: TableRow<"FarmGrowConfigData">;
}

/** A sector of an animal's wheel of fortune. */
export interface Sector {
  /** Index on the wheel. */
  idx: number;
  /** ID of the sector's row in `FarmTurntableConfigData`. */
  wheelId: number;
  startAngle: number;
  endAngle: number;
  /** Quality, from 0 for plain sectors to 3 for the best. */
  color: number;
  /** Points by which the animal grows if the wheel stops here. */
  point: number;
}

export type Spin = InstanceType<typeof GameEntity.CropWateringRecord>;
type PackedSpins = GameMap<Snapshot | Uint8Array>;

interface SeedStack {
  ID: number;
  cnt: number;
}

type Member = InstanceType<typeof GameEntity.GameDomainMember>;

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    territory_farm_crops_details_window: {
      logList: CropLog[];
      cropInfo: Crop;
      isOther: boolean;
      targetInfo: Member;
      landPos: number;
    };
    territory_farm_success_window: { Rewards: unknown; isHelp: boolean };
  }
}

const TAG = "[GameDataFarm]";
const DETAILS_WINDOW = "territory_farm_crops_details_window";
/** Response `Code` if the farm is locked. */
const FARM_LOCKED_CODE = 2200;
/** Response `Code` if the player has no spins of the wheel left today. */
const NO_SPINS_LEFT_CODE = 2210;
const NO_RESULT_ERROR = "返回值不存在";
/** Additional rotation before the wheel stops at the result, in degrees. */
const EXTRA_DEGREES = 5 * 360;

/**
 * Farms, in the player's own camp and in others. Crops grow on the plots, and an animal on the special plot.
 *
 * The screens get changed farms from events: each response about a farm contains its new state. A repeated
 * tap doesn't send a request again. Failed requests return undefined, so that callers can continue.
 */
export class GameDataFarmClass {
  /** Whether the shown camp belongs to another player. */
  isOther = false;
  /** The player's own farm. It also records the player's current help and theft, on any farm. */
  selfFarmInfo: Farm | undefined = undefined;
  /** Claims that still have to be sent. */
  readonly rewardQueue: (() => Promise<unknown>)[] = [];
  /** Time of the player's last share, in seconds. */
  lastShareTime = 0;

  /** The special plot of the farm that was read last, as the only entry. Empty until a farm has been read. */
  private landList: SpecialLand[] = [];
  private cropLandList: Plot[] = [];
  /** ID of the seed selected in the bag. */
  seedItem = 0;
  /** ID of the seed that has just been planted; 0 once its plot has shown it. */
  plantSeed = 0;
  /** Plot of the seed that has just been planted; -1 for none. */
  landPos = -1;

  /** Level of the animal that the wheel's window has shown last. */
  cropLv = 0;
  /** Rewards of the growth stage that was claimed last. */
  StageRewards: unknown = undefined;
  /** Rewards of the animal that was harvested last. */
  HarvestRewards: unknown = undefined;

  /** Sectors of the wheel that was drawn last. */
  private wheel: Sector[] = [];
  private wheelobj: Sector | undefined = undefined;
  /** Angle of the wheel after its last spin. */
  private lastAngle = 0;
  /** `wheelId` of the sector at which the last spin stops. */
  turnId = 0;
  /** Degrees that the wheel turns in the last spin; undefined if it doesn't have the sector. */
  EndAngle: number | undefined = undefined;
  /** Rewards of the last spin. */
  Rewards: unknown = undefined;

  init() {
    // Don't throttle this event, because each trigger reports other kinds of changes.
    Notifier.setThrottlesFilter(GameEventType.TERRITORY_RED_UPDATE);
  }

  get isOpen() {
    return this.isOther || SystemLock.isUnlock(SystemTargetType.LandFarm);
  }

  get isFarmOpen() {
    return this.isOpen;
  }

  farmTypeCheck(playerId: number) {
    if (playerId === core.UserInfo.playerId) return FARMTYPE.Self;
    return getFeature("FriendsMgr").isMyFriend(playerId) ? FARMTYPE.Friends : FARMTYPE.Other;
  }

  getFarmLevel() {
    const item = ConfigLoad.GlobalConfigData.getInt(FarmSetting.ExperienceItem);
    return getFarmLevel(ConfigLoad.FarmLevelConfigData, GameDataPlayer.getItemCount(item));
  }

  /** Whether the game can be shared on this platform. */
  bWxPlatform() {
    return core.Frame.IsWechatPlatform() || core.Frame.IsNativePlatform() || DEBUG_MODEL;
  }

  /** Sorts a farm's crops by plot. */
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
    return { landList: this.landList, cropLandList: this.cropLandList };
  }

  get landInfo(): readonly SpecialLand[] {
    return this.landList;
  }

  // Seeds

  getSeedConfigById(seedId: number) {
    return ConfigLoad.FarmSeedConfigData.getOne(seedId);
  }

  getCropDesTip(seedId: number) {
    return { ID: seedId, incomeList: parseStacks(this.getSeedConfigById(seedId)?.income ?? "") };
  }

  /** Seeds of this type that the player has. */
  getSeedList(type: number): SeedStack[] {
    const seeds = Object.values(ConfigLoad.FarmSeedConfigData.getAll()).filter((seed) => seed.type === type);
    return seeds.map(({ ID }) => ({ ID, cnt: GameDataPlayer.getItemCount(ID) })).filter(({ cnt }) => cnt);
  }

  selectSeed(seedId: number) {
    this.seedItem = seedId;
    Notifier.trigger(GameEventType.SELECT_SEED_ITEM);
  }

  /** Selects the first seed in the bag, for the part of the tutorial in which the player plants one. */
  autoSelectSeed() {
    this.selectSeed(this.getSeedList(SeedType.Common)[0]?.ID ?? 0);
  }

  clearSelectSeed() {
    this.selectSeed(0);
  }

  async planting(CropSeedId: number, PlotId: number) {
    const response = await requestFarm("DomainFarmCropPlant", { CropSeedId, PlotId });
    if (response.Code === FARM_LOCKED_CODE) GF.showTip("i18n_151");
    if (response.Code) return undefined;
    this.plantSeed = CropSeedId;
    if (this.getSeedConfigById(CropSeedId)?.type === SeedType.Special) {
      Notifier.trigger(GameEventType.FARM_CROP_UPDATE, decodeFarm(response.FarmData));
    } else {
      this.landPos = PlotId;
      Notifier.trigger(GameEventType.FARM_CROP_LAND_UPDATE, decodeFarm(response.FarmData));
    }
    return response;
  }

  get getLandPos() {
    return this.landPos;
  }

  // Crops on the plots, and harvested ones

  getCropInfo(cropId: number) {
    return ConfigLoad.FarmCropConfigData.getOne(cropId);
  }

  getOutputList(cropId: number) {
    const { rRewards = [], sRewards = [] } = this.getCropInfo(cropId) ?? {};
    return parseStacks([...rRewards, ...sRewards]);
  }

  getEventInfo(eventId: number) {
    return ConfigLoad.FarmCropEventConfigData.getOne(eventId);
  }

  /** Opens the details of a crop, with its log. */
  async requestOneCropInfo(CropUid: number, isOther: boolean, targetInfo: Member, landPos: number) {
    const playerId = targetInfo.PlayerUid;
    const { Code, Crop, Logs } = await requestFarm("DomainFarmCropRecord", {
      CropUid,
      TarPlayerId: playerId,
    });
    if (Code) return;
    const cropInfo = Crop && decodeCrop(Crop);
    Notifier.trigger(GameEventType.FARM_ONE_CROP_UPDATE, { cropInfo, landPos, playerId });
    if (!cropInfo) {
      ViewFactory.closeWindow(DETAILS_WINDOW);
      return GF.showTip("i18n_12486");
    }
    const logs = new GameObjectMap<CropLog>(GameEntity.CropLog);
    if (Logs) logs.MsgReadFromBuffer(Logs);
    openWindow(DETAILS_WINDOW, { logList: this.getLogList(logs), cropInfo, isOther, targetInfo, landPos });
  }

  /** Starts to give a crop the care that it needs. */
  async requestDealEvent(CropUid: number, TarPlayerId: number, RelationShipType: FARMTYPE, landPos: number) {
    const fields = { CropUid, TarPlayerId, RelationShipType };
    const { Code, Crop, FarmData } = await requestFarm("DomainFarmCropDealEvent", fields);
    if (Code) return reloadIfOutdated(Code);
    const plot = { cropInfo: decodeCrop(Crop), landPos, playerId: TarPlayerId };
    Notifier.trigger(GameEventType.FARM_ONE_CROP_UPDATE, plot);
    ViewFactory.closeWindow(DETAILS_WINDOW);
    this.storeOwnFarm(FarmData);
    Notifier.trigger(GameEventType.FARM_CROP_SPINE_UPDATE, plot);
  }

  /** Harvests the player's own crop, or starts to steal another player's. Only a harvest pays immediately. */
  async requestCropTake(CropUid: number, TarPlayerId: number) {
    const { Code, FarmData, Rewards } = await requestFarm("DomainFarmCropTake", { CropUid, TarPlayerId });
    if (Code) return reloadIfOutdated(Code);
    const farm = decodeFarm(FarmData);
    this.selfFarmInfo = farm;
    Notifier.trigger(GameEventType.TERRITORY_FARM_RED_UPDATE);
    if (!Rewards) return;
    Notifier.trigger(GameEventType.FARM_CROP_LAND_UPDATE, farm);
    ViewFactory.closeWindow(DETAILS_WINDOW);
    showRewards(Rewards);
  }

  async requestSellCrops(ItemId: number, ItemCount: number) {
    const { Code, Rewards } = await requestFarm("DomainFarmCropExchange", { ItemId, ItemCount });
    if (!Code && Rewards) showRewards(Rewards);
  }

  // The crops' log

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

  /** Thanks the helper in a log entry, or all helpers if `LogId` is 0. */
  async requestThank(LogId: number) {
    const { Code, CropLogs } = await requestFarm("DomainFarmCropThank", { LogId });
    if (Code) return;
    const thankedList = Object.values(toSnapshot(CropLogs)).map(Number);
    if (thankedList.length > 0) GF.showTip("i18n_13784");
    Notifier.trigger(GameEventType.FARM_CROP_THANK_UPDATE, { thankedList, isAllThank: LogId === 0 });
  }

  // Rewards for help and thefts

  readonly requestStealRewards = () => this.claimErrand("DomainFarmCropStealTake", false);
  readonly requestHelpRewards = () => this.claimErrand("DomainFarmCropHelpEventTake", true);

  /** Runs the next waiting claim. Its result window calls this again when it closes. */
  checkCanReward() {
    this.rewardQueue.shift()?.();
  }

  private async claimErrand(
    name: "DomainFarmCropStealTake" | "DomainFarmCropHelpEventTake",
    isHelp: boolean,
  ) {
    const { Code, FarmData, Rewards } = await requestFarm(name, {});
    if (Code) return;
    this.storeOwnFarm(FarmData);
    openWindow("territory_farm_success_window", { Rewards, isHelp });
  }

  private storeOwnFarm(snapshot: SentSnapshot) {
    this.selfFarmInfo = decodeFarm(snapshot);
    Notifier.trigger(GameEventType.FARM_HELP_STEAL_UPDATE);
  }

  // The animal on the special plot

  getSelfWheelInfo() {
    return this.requestSpecialPlot("DomainQueryMain", {});
  }

  getOtherWheelInfo(PlayerUid: number) {
    return this.requestSpecialPlot("DomainQueryOther", { PlayerUid });
  }

  private async requestSpecialPlot(name: "DomainQueryMain" | "DomainQueryOther", fields: object) {
    const response = await requestFarm(name, fields);
    if (response.Code) return undefined;
    Notifier.trigger(GameEventType.FARM_CROP_UPDATE, decodeFarm(response.FarmData));
    return response;
  }

  getCropSpine(cropId: number, level: number) {
    const row = ConfigLoad.FarmGrowConfigData.getCfgByFruitIDAndLevel(cropId, level);
    if (row) return `animation/farm/${row.image}`;
    Log.e(TAG, `error ${cropId} cfg is null`);
    return undefined;
  }

  /** Returns the rewards for the levels of an animal, from the second one. The last reward is the harvest. */
  getWheelRewards(cropId: number): StageReward[] {
    const levels = ConfigLoad.FarmGrowConfigData.getCfgByFruitID(cropId) ?? [];
    const fullExperience = levels.at(-1)?.experience ?? 1;
    return levels.slice(1).map((cfg) => {
      const [{ itemId, count } = { itemId: 0, count: 0 }] = parseItems(cfg.rewards);
      return { itemId: `${itemId}`, cnt: `${count}`, progress: cfg.experience / fullExperience, cfg };
    });
  }

  async getStageReward(CropUid: number, Stage: number) {
    const response = await requestFarm("DomainFarmCropGetStageReward", { CropUid, Stage });
    if (response.Code) return undefined;
    this.StageRewards = response.Rewards;
    Notifier.trigger(GameEventType.FARM_CROP_UPDATE, decodeFarm(response.FarmData));
    return response;
  }

  async harvest(CropUid: number) {
    const response = await requestFarm("DomainFarmCropHarvest", { CropUid });
    if (response.Code) return undefined;
    this.HarvestRewards = response.Rewards;
    Notifier.trigger(GameEventType.FARM_CROP_UPDATE, decodeFarm(response.FarmData));
    Notifier.trigger(GameEventType.RESET_FARM_REWARDS);
    return response;
  }

  // The animal's wheel of fortune. The animal grows with each spin.

  creatWheel(cropId: number): Sector[] {
    const ids = ConfigLoad.FarmSpclCropConfigData.getField(cropId, "turntableID")?.split(",") ?? [];
    const sectorAngle = 360 / ids.length;
    this.wheel = ids.map(Number).map((wheelId, idx) => {
      const { scoreLevel: color = 0, score: point = 0 } = getSectorRow(wheelId) ?? {};
      return { idx, wheelId, startAngle: idx * sectorAngle, endAngle: (idx + 1) * sectorAngle, color, point };
    });
    return this.wheel;
  }

  /** Spins the wheel. */
  async watering(TargetUid: number, TargetCropUid: number, RelationShipType: FARMTYPE, cropId: number) {
    const fields = { TargetUid, TargetCropUid, RelationShipType };
    const response = await requestFarm("DomainFarmCropWatering", fields);
    if (response.Code === NO_SPINS_LEFT_CODE)
      GF.showTip(`i18n_12472(${ConfigLoad.GlobalConfigData.getString(FarmSetting.MaxSpinsPerDay)})`);
    if (response.Code) return undefined;
    this.turnId = response.RewardId ?? 0;
    this.Rewards = response.Rewards;
    this.EndAngle = this.getEndAngle(response.RewardId, cropId);
    Notifier.trigger(GameEventType.FARM_CROP_UPDATE, decodeFarm(response.FarmData));
    return response;
  }

  /** Degrees that the wheel turns to stop at a sector; undefined if the wheel doesn't have it. */
  getEndAngle(rewardId: number | undefined, cropId: number) {
    const wheel = this.wheel.length > 0 ? this.wheel : this.creatWheel(cropId);
    const sector = wheel.find(({ wheelId }) => wheelId === rewardId);
    if (!sector) {
      Log.e(TAG, NO_RESULT_ERROR, rewardId ? wheel : "");
      return undefined;
    }
    this.wheelobj = sector;
    const untilFullTurn = 360 - sector.startAngle;
    // Undo the last spin's angle first, so that the wheel stops at the sector itself.
    const angle = EXTRA_DEGREES + 360 - this.lastAngle + untilFullTurn;
    this.lastAngle = untilFullTurn;
    return angle;
  }

  /** `angle` is undefined for a wheel that has just been drawn, and therefore stands at 0. */
  set resetLastAngle(angle: number | undefined) {
    this.lastAngle = angle ?? 0;
  }

  /** The sector at which the last spin stops. Already known while the wheel is turning. */
  get WheelObj() {
    return this.wheelobj;
  }

  /** Returns the row IDs of all sectors above plain quality. Spins that stop there are lucky. */
  getHighScoreLevel() {
    const rows = Object.values(ConfigLoad.FarmTurntableConfigData.getAll());
    return rows.filter(({ scoreLevel }) => scoreLevel).map(({ ID }) => ID);
  }

  /**
   * Returns the lucky spins, each result only once per player, and the number of times that `playerId` has
   * spun the wheel today.
   */
  getWaterRecords(records: PackedSpins, playerId: number) {
    const spins = records.keys().flatMap((id) => decodeSpins(records, id));
    const bestSectorIds = this.getHighScoreLevel();
    const waterRecords: Spin[] = [];
    for (const spin of spins.filter(({ RewardId }) => bestSectorIds.includes(RewardId))) {
      const isSame = (other: Spin) => other.RewardId === spin.RewardId && other.PlayerUid === spin.PlayerUid;
      if (!waterRecords.some(isSame)) waterRecords.push(spin);
    }
    const waterCntPreDay = spins.filter(
      ({ PlayerUid, WateringTime }) => PlayerUid === playerId && TimeUtils.isSinceReset(WateringTime),
    ).length;
    return { waterRecords, waterCntPreDay };
  }

  /** Returns the sum of the points by which a player's spins have made the animal grow. */
  sponsorRecord(records: PackedSpins, playerId: number) {
    const scores = decodeSpins(records, playerId).map(({ RewardId }) => getSectorRow(RewardId)?.score ?? 0);
    return scores.reduce((sum, score) => sum + score, 0);
  }
}

/** Like `sendRequestOnce`, but a repeated tap returns an error code, as if the server had refused. */
const requestFarm = async <Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof sendRequestOnce<Name>>[1],
) =>
  (await sendRequestOnce(name, fields)) ??
  ({ Code: 1 } as NonNullable<Awaited<ReturnType<typeof sendRequestOnce<Name>>>>);

/** Reloads the shown camp if the request was refused because another player has changed something there. */
function reloadIfOutdated(code: number) {
  if (OUTDATED_LAND_CODES.includes(code)) Notifier.trigger(GameEventType.TERRITORY_INFO_NEED_UPDATE);
}

export function decodeFarm(snapshot: SentSnapshot): Farm {
  const farm = new GameEntity.GameDomainFarm();
  farm.MsgReadFromBuffer(snapshot);
  return farm;
}

function decodeCrop(snapshot: SentSnapshot): Crop {
  const crop = new GameEntity.GameDomainCrop();
  crop.MsgReadFromBuffer(snapshot);
  return crop;
}

/** Unpacks a player's spins, which are packed in two layers. */
function decodeSpins(records: PackedSpins, playerId: number | string): Spin[] {
  const record = new GameEntity.PlayerWateringRecord();
  record.MsgReadFromBuffer(records.get(playerId));
  return record.Details.values().map((packed) => {
    const spin = new GameEntity.CropWateringRecord();
    spin.MsgReadFromBuffer(packed);
    return spin;
  });
}

const getSectorRow = (id: number) => ConfigLoad.FarmTurntableConfigData.getWheelByID(id);

const parseStacks = (items: string | readonly string[]) => parseItems(items).filter(({ itemId }) => itemId);

export const GameDataFarm = new GameDataFarmClass();

bus.setModule("GameDataFarm", GameDataFarm);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataFarm: GameDataFarmClass;
  }
}
