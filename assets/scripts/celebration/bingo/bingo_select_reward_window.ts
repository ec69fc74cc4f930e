import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { RewardChoice } from "#scripts/commons/goods/reward_choice";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { BingoSelectRewardItem } from "./bingo_select_reward_item";

interface BingoChoice {
  reward: readonly { itemId: number; count: number }[];
  /** Whether the player can choose, because enough lines are full. Otherwise the rewards are only shown. */
  showGet: boolean;
  /** Receives the index of the chosen reward. */
  callback?(index: number): void;
}

/** Lets the player choose the reward for a number of full lines. */
@component("bingo_select_reward_window")
export class BingoSelectRewardWindow extends RewardChoice {
  static readonly resPath = "prefab/hall/celebration/bingo/bingo_select_reward_window";

  override mask = 200;
  protected override readonly choiceEvent = GameEventType.BINGO_SELECT_REWARD;
  protected override readonly cellClass = BingoSelectRewardItem;

  override onShow({ reward, showGet }: BingoChoice) {
    this.showChoices(reward, showGet);
  }

  @ccg("windowNode.sure_btn")
  onClickSure() {
    const { showGet, callback } = this.showParam as BingoChoice;
    if (!showGet || !this.isShow) return;
    const { index } = this;
    if (index < 0) return GF.showTip("i18n_839");
    this.close();
    callback?.(index);
  }

  @ccg("windowNode.cancel_btn")
  onClickCancel() {
    this.close();
  }
}
