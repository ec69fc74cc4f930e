import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { regActivityListData } from "#scripts/commons/events/act_client_config";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { GameEntity } from "#scripts/entity/game_entity";
import type { TreasureHuntActManager } from "#scripts/entity/mini_game_records";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SELECT_BY_INDEX } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { notifyOrShow, showRewards } from "#scripts/game_data/show_rewards";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { parseFoundItems } from "./found_items";
import "./dig_treasure_settings";

/** Rows of `GlobalConfigData`. */
enum Setting {
  Shovel = 12087,
  Shop = 12088,
  Switch = 12089,
  LastLayer = 12093,
}

const TABLES = [
  "TreasureConfigData",
  "TreasurePassRewardConfigData",
  "TreasureLayerRewardConfigData",
] as const;

/**
 * Data manager of the treasure dig. Players dig through one layer after another. Each has a board of sand
 * blocks with treasures below, and a chest that opens once all treasures are found.
 */
export class DigTreasureDataClass extends ActivityData {
  override activityType = ActivityType.DigTreasure;
  override lock = SystemTargetType.DigTreasure;
  override gOpenId = Setting.Switch;
  TreasureConfigData = new ConfigArrayData<TableRow<"TreasureConfigData">>();
  TreasurePassRewardConfigData = new ConfigArrayData<TableRow<"TreasurePassRewardConfigData">>();
  TreasureLayerRewardConfigData = new ConfigArrayData<TableRow<"TreasureLayerRewardConfigData">>();
  /** Side length of a block. */
  readonly sideLength = 80;
  readonly resPath = "images/hall/activity/dig_treasure/";
  /** The board, as last sent by the server. */
  private board: TreasureHuntActManager | undefined = undefined;

  override init() {
    super.init();
    subscribeToTables(this, TABLES, this.onTablesLoaded);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initData, this);
    messageManager.listen(ClientProtocols.OpreationTreasureHunt, this.onDug, this);
    register_handler("TreasureHuntActManager", "Version", () => this.onNewRun());
  }

  override initData() {
    super.initData();
    this.board = undefined;
    this.checkRed();
  }

  override onActOpenStateChange() {
    this.checkRed();
  }

  override isOpen() {
    return Number(SystemInfo.isEnabledDigTreasure) !== 0 && super.isOpen();
  }

  getTreasureHuntMgr() {
    return this.board;
  }

  getConsumedItemId() {
    return ConfigLoad.GlobalConfigData.getInt(Setting.Shovel);
  }

  getStoreId() {
    return ConfigLoad.GlobalConfigData.getInt(Setting.Shop);
  }

  getMaxLevel() {
    return ConfigLoad.GlobalConfigData.getInt(Setting.LastLayer);
  }

  async showWindow() {
    if (!(await this.requestBoard())) return;
    ViewFactory.closeWindow("banner_list_window");
    openWindow("dig_treasure_window");
  }

  /** Requests the board. Resolves to false if the server refused or didn't respond. */
  async requestBoard() {
    const { Code, ActInfo } = await sendRequest("OpenTreasureHunt");
    if (Code) return false;
    this.storeBoard(ActInfo);
    return true;
  }

  /** Digs a block. Resolves to whether it was removed. `onDug` handles the response. */
  async requestClickBox(block: number) {
    const response = await sendRequestOnce("OpreationTreasureHunt", { BlockId: block });
    return response?.Code === 0;
  }

  async requestNextLayer() {
    if (await this.requestBoard()) Notifier.trigger(GameEventType.TREASURE_UPDATE_NEXT_LEVEL);
  }

  async requestReceiveLevelReward(level: number, choices: readonly number[]) {
    const fields = { level, SelectItemIds: choices, SelectType: SELECT_BY_INDEX };
    const response = await sendRequestOnce("GetTreasureHuntRewards", fields);
    if (response?.Code !== 0 || !response.Rewards) return;
    // Mark the chest as claimed in the stored board. Otherwise, that would only happen with the next board,
    // and there is none after the last layer.
    this.board?.RewardsRecords.add(level, 1);
    this.checkRed();
    openWindow("dig_treasure_reward_window", { rewards: response.Rewards, level });
  }

  async requestReceiveTotalReward(layer: number, choices: readonly number[]) {
    const fields = { total: layer, SelectItemIds: choices, SelectType: SELECT_BY_INDEX };
    const response = await sendRequestOnce("GetTreasureHuntTotalRewards", fields);
    if (response?.Code !== 0 || !response.Rewards) return;
    openWindow("reward_show_window", { rewards: parseFoundItems(response.Rewards) });
    this.storeBoard(response.ActInfo);
    Notifier.trigger(GameEventType.TREASURE_RECEIVE_TOTAL_REWARD);
  }

  /** Progress on the bar from the first chest to the last; above 1 after the last one. */
  getRewardProgress() {
    const chests = this.TreasureLayerRewardConfigData.getArray();
    const first = chests[0]?.Layer ?? 0;
    const last = chests.at(-1)?.Layer ?? 1;
    const reached = this.board?.MaxLevel ?? 0;
    return reached < first ? 0 : (reached - first) / (last - first);
  }

  override isRed() {
    const { hunt } = this;
    const reachedLayer = hunt?.MaxLevel ?? 0;
    const chests = this.TreasureLayerRewardConfigData.getArray().filter(({ Layer }) => Layer <= reachedLayer);
    if (chests.some(({ Layer }) => hunt?.TotalRewardsRecords.get(Layer) !== 1)) return true;
    const layer = hunt?.Level || 1;
    return layer === reachedLayer && !(layer === this.getMaxLevel() && hunt?.RewardsRecords.get(layer));
  }

  checkRed() {
    RedDotSystem.getInstance().setRedDot(RedDotKey.DigTreasure, this.isOpen() && this.isRed());
  }

  /** Drops the stored board, which belongs to the previous run. */
  private onNewRun() {
    this.board = undefined;
    this.checkRed();
  }

  private get hunt() {
    return this.board ?? GameDataPlayer.getGamePlayer()?.ActivityManager?.TreasureHuntMgr;
  }

  private storeBoard(snapshot: SentSnapshot) {
    this.board = new GameEntity.TreasureHuntActManager();
    this.board.MsgReadFromBuffer(snapshot, true);
    this.checkRed();
  }

  private onDug(response: ResponseFields<typeof ClientProtocols.OpreationTreasureHunt>) {
    if (response.Code) return;
    this.storeBoard(response.ActInfo);
    Notifier.trigger(GameEventType.TREASURE_UPDATE_TOTAL_REWARD);
    const { BlockId: blockId = 0, TreasureId: treasureId, Rewards: reward } = response;
    const result = { blockId, treasureId, reward };
    notifyOrShow(() => showRewards(reward), GameEventType.TREASURE_CLICKED_BOX, result);
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.TreasureConfigData = new ConfigArrayData(tables.TreasureConfigData);
    this.TreasurePassRewardConfigData = new ConfigArrayData(tables.TreasurePassRewardConfigData);
    this.TreasureLayerRewardConfigData = new ConfigArrayData(tables.TreasureLayerRewardConfigData);
  }
}

export const DigTreasureData = new DigTreasureDataClass();

DigTreasureData.init();
bus.setModule("DigTreasureData", DigTreasureData);
regActivityListData(ActivityType.DigTreasure, {
  show_cb: [DigTreasureData.isOpen, DigTreasureData],
  red_dot_key: RedDotKey.DigTreasure,
  jump_cb: [DigTreasureData.showWindow, DigTreasureData],
  time_cb: [DigTreasureData.getActTimeData, DigTreasureData],
});

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    DigTreasureData: DigTreasureDataClass;
  }
}
