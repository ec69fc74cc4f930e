import { game } from "#engine/game";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { register_handler } from "#scripts/entity/watchers";
import { claim } from "#scripts/game_data/claim";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequest } from "#scripts/protocol/send_request";
import { BattlePassOffers } from "./battlepass_offers";
import { TAG } from "./battlepass_season";

const {
  BATTLEPASS_TASK_UPDATE,
  BATTLEPASS_LOCK_ITEM_UPDATE,
  BATTLEPASS_REWARD_UPDATE,
  BATTLEPASS_REDDOT_UPDATE,
  BATTLEPASS_NEXTPASS,
  BATTLEPASS_BUY_ITEM,
} = GameEventType;

/** The season pass. Derives its state from the player's record and triggers events when it changes. */
export class _BattlePassData extends BattlePassOffers {
  override init() {
    super.init();
    register_handler("GameBattlePassManager", "Exps", () =>
      this.updateRewards(
        BATTLEPASS_TASK_UPDATE,
        BATTLEPASS_LOCK_ITEM_UPDATE,
        BATTLEPASS_REDDOT_UPDATE,
        BATTLEPASS_NEXTPASS,
      ),
    );
    register_handler("GameBattlePassManager", "BattlePassItems", () =>
      this.updateRewards(BATTLEPASS_TASK_UPDATE, BATTLEPASS_REWARD_UPDATE, BATTLEPASS_REDDOT_UPDATE),
    );
    register_handler("GameBattlePassManager", "BattlePassId", (_pass, _slot, _before, id) => {
      Log.d(TAG, "battle pass", id);
      this.updateSeason();
    });
    // Also update the season when its end time changes, because it may be extended.
    register_handler("GameBattlePassManager", "EndTime", () => this.updateSeason());
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.POP_WINDOW_START, this.collectWindow, this);
  }

  override initData() {
    this.initActTime();
    this.initBpRewards();
  }

  override onActOpenStateChange() {
    Notifier.trigger(BATTLEPASS_REDDOT_UPDATE);
  }

  // Badges

  override isRed() {
    return this.isRewardRed() || this.isTaskRed();
  }

  /** Whether a task's reward can be claimed. Weekly tasks only count for players who have bought a pass. */
  isTaskRed() {
    const { bpDailyRedpoint, bpWeeklyRedpoint } = GameDataTask;
    return Boolean(bpDailyRedpoint || (bpWeeklyRedpoint && this.isBuyBattlePass()));
  }

  getBpTaskRedCount() {
    return this.isTaskRed() ? 1 : 0;
  }

  // Claims

  /**
   * `slot` is 1 for the free track, 2 for the advanced and 3 for the senior one. `item` is the player's
   * choice from a box, or 0.
   */
  requestClaimReward(slot: number, rowId: number, item: number) {
    return claim("Get_Battle_pass_Rewards", { Type: slot, ID: rowId, ItemId: item });
  }

  requestClaimExtraReward() {
    return claim("Get_Battle_pass_Extra_Rewards");
  }

  /** Moves the player on to the newest season. The screens follow when the record changes. */
  async requestNextPass() {
    Log.d(TAG, "Refresh_Battle_Pass", await sendRequest("Refresh_Battle_Pass"));
  }

  // Changes

  private updateSeason() {
    this.initActTime();
    this.updateRewards(
      BATTLEPASS_TASK_UPDATE,
      BATTLEPASS_REWARD_UPDATE,
      BATTLEPASS_REDDOT_UPDATE,
      BATTLEPASS_NEXTPASS,
    );
  }

  private updateRewards(...events: EventName[]) {
    this.initBpRewards();
    for (const event of events) Notifier.trigger(event);
  }

  /**
   * Updates the rewards when the player gets the item that stands for a pass, because the pass then counts as
   * bought.
   */
  private onItemChanged({ itemId }: { itemId: number }) {
    const theme = this.getBpCurCfg();
    if (!theme || !itemId || ![theme.advanceItem, theme.SeniorItem].includes(itemId)) return;
    this.updateRewards(BATTLEPASS_TASK_UPDATE, BATTLEPASS_BUY_ITEM, BATTLEPASS_REDDOT_UPDATE);
    // Don't announce earlier purchases. They also arrive here, while the bag loads before the hall opens.
    if (game.scene.name !== Const.SCENE_NAME.HALL) return;
    GF.showTip("i18n_836", false);
    AudioHelper.playEffect(Const.Music.Complete);
  }
}

export const BattlePassData = new _BattlePassData();

bus.setModule("BattlePassData", BattlePassData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    BattlePassData: _BattlePassData;
  }
}
