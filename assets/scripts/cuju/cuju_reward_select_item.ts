import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Possessions } from "#scripts/commons/goods/possessions";
import { parseGrandPrize } from "#scripts/game_data/rules/cuju_rules";
import type { RewardItem } from "#scripts/global/items/reward_item";
import CujuData from "./cuju_data";

/** A grand prize that can be chosen now, or on a later tier. */
@component("cuju_reward_select_item")
export class CuJuRewardSelectItem extends BaseComponent {
  @ncg({ path: "item", type: "reward_item" }) reward: RewardItem;
  @ncg({ path: "left", type: "Label" }) remainingLabel: Label;
  @ncg("chosen") chosenMark: Node;
  @ncg("lock") lock: Node;
  @ncg({ path: "pick:but", type: "Node" }) pickButton: Node;
  private index = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.CuJuBigRewardItemClick, this.markIfChosen, this);
  }

  init(entry: string, level: number, _position: number) {
    const { index, itemId, itemCount, maxWins } = parseGrandPrize(entry);
    const wonCount = CujuData.getSelectCountByItemIdx(index, CujuData.getBigRewardByLevel(level)?.ID ?? 0);
    const isCurrentTier = level === CujuData.getCurLevel();
    this.index = isCurrentTier ? index : 0;
    this.reward.init({ data: { item: itemId, count: itemCount }, isGray: wonCount >= maxWins });
    this.remainingLabel.text = `${Possessions.isOwned(itemId) ? "i18n_270 " : ""}${wonCount}/${maxWins}`;
    this.lock.active = !isCurrentTier;
    this.pickButton.active = isCurrentTier && wonCount < maxWins;
    this.markIfChosen(CujuData.selectBigItemIdx);
  }

  @ccg("pick:but")
  onClickPick() {
    CujuData.setBigItemIdx(this.index);
    Notifier.trigger(FrameEvent.CuJuBigRewardItemClick, this.index);
  }

  private markIfChosen(index: number) {
    this.chosenMark.active = index > 0 && index === this.index;
  }
}
