import { component } from "#engine/component";
import { GameEventType } from "#scripts/global/facts/game_event";
import { SelectRewardItem } from "#scripts/global/items/select_reward_item";

@component("bingo_select_reward_item")
export class BingoSelectRewardItem extends SelectRewardItem {
  protected override readonly choiceEvent = GameEventType.BINGO_SELECT_REWARD;
}
