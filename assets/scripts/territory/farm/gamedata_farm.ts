import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { type FARMTYPE, FarmSetting, SeedType } from "#scripts/game_data/rules/farm_rules";
import { showRewards } from "#scripts/game_data/show_rewards";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { OUTDATED_LAND_CODES } from "../territory_const";
import "./farm_events";
import type { Crop, CropLog, Farm } from "./farm_events";
import { FarmWheel } from "./farm_wheel";

/** Growth stage of a crop on a plot. It selects the crop's image. */
export enum CropGrowState {
  Sprout = 1,
  GrowHalf = 2,
  GrowFinsh = 3,
}

const DETAILS_WINDOW = "territory_farm_crops_details_window";
/** Response `Code` if the farm is locked. */
const FARM_LOCKED_CODE = 2200;
/** Response `Code` if the player has no spins of the wheel left today. */
const NO_SPINS_LEFT_CODE = 2210;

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

/**
 * Requests about farms, and the state that the farm screens share. The screens get changed farms from events:
 * each response about a farm contains its new state. A repeated tap doesn't send a request again. Failed
 * requests return undefined, so that callers can continue.
 */
export class GameDataFarmClass extends FarmWheel {
  /** Whether the shown camp belongs to another player. */
  isOther = false;
  /** The player's own farm. It also records the player's current help and theft, on any farm. */
  selfFarmInfo: Farm | undefined = undefined;
  /** ID of the seed selected in the bag. */
  seedItem = 0;
  /** ID of the seed that has just been planted; 0 once its plot has shown it. */
  plantSeed = 0;
  /** Plot of the seed that has just been planted; -1 for none. */
  landPos = -1;
  /** Level of the animal that the wheel's window has shown last. */
  cropLv = 0;
  /** Time of the player's last share, in seconds. */
  lastShareTime = 0;
  /** Claims that still have to be sent. */
  readonly rewardQueue: (() => Promise<unknown>)[] = [];

  // Results of the last spin, claim and harvest
  turnId = 0;
  EndAngle: number | undefined = undefined;
  Rewards: unknown = undefined;
  StageRewards: unknown = undefined;
  HarvestRewards: unknown = undefined;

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

  get getLandPos() {
    return this.landPos;
  }

  // Seeds

  /** Selects the first seed in the bag, for the part of the tutorial in which the player plants one. */
  autoSelectSeed() {
    this.selectSeed(this.getSeedList(SeedType.Common)[0]?.ID ?? 0);
  }

  clearSelectSeed() {
    this.selectSeed(0);
  }

  selectSeed(seedId: number) {
    this.seedItem = seedId;
    Notifier.trigger(GameEventType.SELECT_SEED_ITEM);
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

  // The special plot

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

  getSelfWheelInfo() {
    return this.requestSpecialPlot("DomainQueryMain", {});
  }

  getOtherWheelInfo(PlayerUid: number) {
    return this.requestSpecialPlot("DomainQueryOther", { PlayerUid });
  }

  // The plots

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

  /** Thanks the helper in a log entry, or all helpers if `LogId` is 0. */
  async requestThank(LogId: number) {
    const { Code, CropLogs } = await requestFarm("DomainFarmCropThank", { LogId });
    if (Code) return;
    const thankedList = Object.values(toSnapshot(CropLogs)).map(Number);
    if (thankedList.length > 0) GF.showTip("i18n_13784");
    Notifier.trigger(GameEventType.FARM_CROP_THANK_UPDATE, { thankedList, isAllThank: LogId === 0 });
  }

  async requestSellCrops(ItemId: number, ItemCount: number) {
    const { Code, Rewards } = await requestFarm("DomainFarmCropExchange", { ItemId, ItemCount });
    if (!Code && Rewards) showRewards(Rewards);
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

  private async requestSpecialPlot(name: "DomainQueryMain" | "DomainQueryOther", fields: object) {
    const response = await requestFarm(name, fields);
    if (response.Code) return undefined;
    Notifier.trigger(GameEventType.FARM_CROP_UPDATE, decodeFarm(response.FarmData));
    return response;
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

export const GameDataFarm = new GameDataFarmClass();

bus.setModule("GameDataFarm", GameDataFarm);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataFarm: GameDataFarmClass;
  }
}
