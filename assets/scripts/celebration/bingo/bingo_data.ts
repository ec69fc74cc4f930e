import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { BingoAllList, BingoRewardType } from "#scripts/game_data/rules/bingo";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import type { CelebrationView } from "../celebration_config";
import { CelebrationData } from "../celebration_data";

export enum BingoRewardState {
  unfinished = -1,
  retrievable = 0,
  received = 1,
}

/** Part of the board that has changed. */
export enum BingoEventType {
  grid = 0,
  line = 1,
  progress = 2,
}

const { unfinished, retrievable, received } = BingoRewardState;

/** The bingo board. The server draws the numbers; this class reads the result from the player's record. */
export class BingoDataClass extends CelebrationData {
  override readonly actType = "Bingo";
  override readonly viewConfig: CelebrationView = {
    comp: "bingo_main_view",
    showShop: true,
    showTime: true,
    redKey: RedDotKey.Bingo,
    help: "Bingo",
  };

  override initData() {
    register_handler("BingoActManager", "GridRecords", (_bingo, cell) => {
      Notifier.trigger(GameEventType.BINGO_DATA_REFRESH, { type: BingoEventType.grid, index: Number(cell) });
    });
    register_handler("BingoActManager", "LineProgressRewardRecords", (_bingo, lines) => {
      const index = Number(lines);
      Notifier.trigger(GameEventType.BINGO_DATA_REFRESH, { type: BingoEventType.progress, index });
      Notifier.trigger(GameEventType.BINGO_RED_POINT);
    });
  }

  override onUnlockChange() {
    Notifier.trigger(GameEventType.BINGO_RED_POINT);
  }

  override onTimeHourly() {
    Notifier.trigger(GameEventType.BINGO_RED_POINT);
  }

  getManager() {
    return GameDataPlayer.getGamePlayer().ActivityManager.BingoActManager;
  }

  // Rewards

  getRewardConfigByType(type: BingoRewardType) {
    const version = this.getManager().Version || (this.getCurrConfigAct()?.Version ?? 0);
    return ConfigLoad.BingoRewardConfigData.getRewardsByVersionType(version, type) ?? [];
  }

  getCircleRewardConfig() {
    return this.getRewardConfigByType(BingoRewardType.circleReward);
  }

  getProgressRewardConfig() {
    return this.getRewardConfigByType(BingoRewardType.progressReward);
  }

  // State

  isGridLight(cell: number) {
    return (this.getManager().GridRecords.get(cell) ?? 0) > 0;
  }

  isLineLight(line: number) {
    return (this.getManager().LineRecords.get(line) ?? 0) > 0;
  }

  getLineLightCount() {
    return BingoAllList.filter((_, i) => this.getManager().LineRecords.get(i + 1) === 1).length;
  }

  /**
   * Returns the state of a line's reward. It never has to be claimed, because the draw that fills the line
   * also pays it.
   */
  isCircleGot(line: number) {
    return this.isLineLight(line) ? received : unfinished;
  }

  isProgressGot(lines: number): BingoRewardState {
    const state = this.getManager().LineProgressRewardRecords.get(lines);
    if (state !== undefined) return state;
    return this.getLineLightCount() >= lines ? retrievable : unfinished;
  }

  hasReceiveProgressReward() {
    return this.getProgressRewardConfig().some(
      ({ TypeParam }) => this.isProgressGot(TypeParam) === retrievable,
    );
  }

  override isRed() {
    return this.inOpenTime() && this.isUnlock() && this.hasReceiveProgressReward();
  }

  // Requests

  /**
   * Makes the server bring the board up to date. The board arrives in the player's record, not in the
   * response.
   */
  requestInfo() {
    return sendRequestOnce("ActBingoInfo");
  }

  requestPlay(PlayCount: number) {
    return sendRequestOnce("ActBingoPlay", { PlayCount });
  }

  requestGetReward(LineProgress: number, SelectItemId = 0) {
    return sendRequestOnce("ActBingoGetProgressReward", { LineProgress, SelectItemId });
  }
}

export const BingoData = new BingoDataClass();

bus.setModule("BingoData", BingoData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    BingoData: BingoDataClass;
  }
}
