import { component } from "#engine/component";
import { SelectRewardItem } from "#scripts/commons/goods/select_reward_item";
import { GameEventType } from "#scripts/global/definitions/game_event";

@component("bingo_select_reward_item")
export class BingoSelectRewardItem extends SelectRewardItem {
  protected override readonly choiceEvent = GameEventType.BINGO_SELECT_REWARD;
}
