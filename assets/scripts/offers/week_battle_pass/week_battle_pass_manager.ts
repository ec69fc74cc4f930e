import { Notifier } from "#scripts/client_core/events/notifier";
import { BusinessModuleCreate } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { register_handler } from "#scripts/entity/watchers";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { WEEK_PASS_PRODUCT_ROW } from "#scripts/game_data/rules/shop_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import "./week_pass_settings";

export type PassStep = TableRow<"WeekBattelPassData">;

const { UnDone, CanRecevie, HasRecevie } = RewardStatus;

/** Rewards for the score of a week: a free one at each step, and two for players who have bought the pass. */
export class WeekBattlePassClass extends BusinessModuleCreate("WeekBattlePass") {
  WeekBattelPassData = new ConfigArrayData<PassStep>();
  private steps: PassStep[] = [];
  private product: Product | undefined = undefined;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    this.init();
  }

  init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onPlayerInit, this);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, this.updateRedDot, this);
    subscribeToTables(this, ["WeekBattelPassData"], this.onTablesLoaded);
    for (const field of ["Score", "IsPaid", "FreeRewardMap", "PayRewardMap"] as const)
      register_handler("WeekBattlePassManager", field, () => {
        this.updateRedDot();
        Notifier.trigger(GameEventType.WEEK_BATTLE_PASS_UPDATE);
      });
    register_handler("WeekBattlePassManager", "NextRefreshTs", () => {
      this.updateRedDot();
      Notifier.trigger(GameEventType.WEEK_BATTLE_PASS_UPDATE_TIME);
    });
  }

  get productInfo() {
    this.product ??= ShopData.getProductInfo(
      ConfigLoad.GlobalConfigData?.getString(WEEK_PASS_PRODUCT_ROW) ?? "",
    );
    return this.product;
  }

  /** Time when the next week of the pass begins, in seconds of server time. Large values may be a bigint. */
  get refresTime() {
    return this.getManager().NextRefreshTs;
  }

  get score() {
    return this.getManager().Score;
  }

  getManager() {
    return GameDataPlayer.getGamePlayer().WeekBattlePassMgr;
  }

  getList(): readonly PassStep[] {
    if (this.steps.length === 0) this.steps = [...this.WeekBattelPassData.getArray()];
    return this.steps;
  }

  // Steps

  getFreeRewardStatus(id: number) {
    return this.getRewardStatus(id, Boolean(this.getManager().FreeRewardMap.get(id)));
  }

  /** State of the paid rewards at a step. Doesn't check whether the pass was bought. */
  getPayRewardStatus(id: number) {
    return this.getRewardStatus(id, Boolean(this.getManager().PayRewardMap.get(id)));
  }

  /**
   * Returns the filled share of the step's part of the track. The step is in the middle of its part, which
   * reaches halfway to each neighbor. Until the first step is reached, this is the share of its score
   * instead.
   */
  getProgress(id: number) {
    const { score } = this;
    const ownScore = this.getStepScore(id) ?? 0;
    if (score === ownScore) return 0.5;
    if (score < ownScore) {
      const before = this.getStepScore(id - 1);
      return before === undefined
        ? score / ownScore
        : Math.max(0, (score - before) / (ownScore - before) - 0.5);
    }
    const next = this.getStepScore(id + 1);
    return next === undefined ? 1 : Math.min(1, (score - ownScore) / (next - ownScore) + 0.5);
  }

  isBuyAdvance() {
    return Boolean(this.getManager().IsPaid);
  }

  hasClaimable(id: number) {
    const isPaidReady = this.isBuyAdvance() && this.getPayRewardStatus(id) === CanRecevie;
    return isPaidReady || this.getFreeRewardStatus(id) === CanRecevie;
  }

  // Badge

  isOpen() {
    return SystemLock.isUnlock(SystemTargetType.WEEK_BATTLE_PASS);
  }

  isRedPoint() {
    return this.isOpen() && this.getList().some(({ ID }) => this.hasClaimable(ID));
  }

  updateRedDot() {
    RedDotSystem.getInstance().setRedDot(RedDotKey.WeekBattlePass, this.isRedPoint());
  }

  // Claims

  requestClaimFreeReward(CfgId: number) {
    return claim("WeekBattlePassTakeFreeReward", { CfgId });
  }

  requestClaimPayReward(CfgId: number) {
    return claim("WeekBattlePassTakePaidReward", { CfgId });
  }

  private getStepScore(id: number) {
    return this.WeekBattelPassData.getField(id, "BpScore");
  }

  private getRewardStatus(id: number, isClaimed: boolean) {
    if (this.score < (this.getStepScore(id) ?? Number.POSITIVE_INFINITY)) return UnDone;
    return isClaimed ? HasRecevie : CanRecevie;
  }

  private onPlayerInit() {
    try {
      this.updateRedDot();
    } catch (error) {
      // Only log the error, which missing data may have caused. The next change in the record updates the
      // badge again.
      Log.w(this._TAG, "updating the badge failed:", error);
    }
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.WeekBattelPassData = new ConfigArrayData(tables.WeekBattelPassData);
    this.steps = [];
    this.product = undefined;
    // Update the badge again, because the player's record may have loaded before the tables.
    this.onPlayerInit();
  }
}

export const WeekBattlePass = WeekBattlePassClass.initInstance(WeekBattlePassClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    WeekBattlePass: WeekBattlePassClass;
  }
}
