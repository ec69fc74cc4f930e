import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { claim } from "#scripts/game_data/claim";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { RewardState } from "./token_settings";

type Tier = TableRow<"DBProcessConfigData">;

/** Coins needed for the last tier, until the table has loaded. */
const DEFAULT_GOAL = 2799;

/** The token-coin event: token coins received while it runs unlock six chests. */
export class TokenDataClass extends ActivityData {
  override activityType = ActivityType.DBProcess;
  DBProcessConfigData = new ConfigArrayData<Tier>();

  override init() {
    super.init();
    subscribeToTables(this, ["DBProcessConfigData"], this.onTablesLoaded);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initData, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
  }

  onActOpenStateChange() {}

  /** Also updates the badge, which must not outlive the event. */
  override isOpen() {
    const isOpen = Number(SystemInfo.tokenPreallocationOpen) !== 0 && super.isOpen();
    if (isOpen) this.checkRed();
    else RedDotSystem.getInstance().setRedDot(RedDotKey.Token, false);
    return isOpen;
  }

  showWindow() {
    ViewFactory.closeWindow("banner_list_window");
    openWindow("token_window");
  }

  // Tiers

  getTiers(): readonly Tier[] {
    return Object.values(this.DBProcessConfigData.getAll());
  }

  getTierState({ ID, count }: Tier) {
    if (this.getRewardInfo().get(ID)) return RewardState.RECEIVED;
    return count <= this.getDuringActTokenNum() ? RewardState.RECEIVABLE : RewardState.NONE;
  }

  getRewardInfo() {
    return this.progress.ProgressRewards;
  }

  getDuringActTokenNum() {
    return this.progress.GameTokenNum || 0;
  }

  getHighestGradeNum() {
    return this.DBProcessConfigData.getField(this.getTiers().length, "count") ?? 0;
  }

  getRewardNum() {
    return this.getTiers().at(-1)?.count ?? DEFAULT_GOAL;
  }

  checkRed() {
    const hasClaimable = this.getTiers().some((tier) => this.getTierState(tier) === RewardState.RECEIVABLE);
    RedDotSystem.getInstance().setRedDot(RedDotKey.Token, hasClaimable);
  }

  async requestReceiveReward(rewardId: number) {
    if (!(await claim("GetGameTokenProcessReward", { RewardId: rewardId }))) return;
    Notifier.trigger(GameEventType.RECEIVE_REWARD, { rewardId, state: RewardState.RECEIVED });
    this.checkRed();
  }

  private get progress() {
    return GameDataPlayer.getGamePlayer().ActivityManager.GameTokenActMgr;
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.DBProcessConfigData = new ConfigArrayData(tables.DBProcessConfigData);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === Const.ITEMS.TokenCoin) this.isOpen();
  }
}

export const TokenData = new TokenDataClass();

TokenData.init();
bus.setModule("TokenData", TokenData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    TokenData: TokenDataClass;
  }
}
