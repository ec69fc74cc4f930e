import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { type Selection, selectRewardWindow } from "./select_reward_window";

interface BoxesSelection extends Selection {
  /** Maximum number of boxes to open. */
  maxCount: number;
}

/** Opens several boxes of the same kind with the same choice. */
@component("open_boxes_window")
export class OpenBoxesWindow extends selectRewardWindow {
  static override readonly resPath = "prefab/common/select_reward/open_boxes_window";

  @ncg("windowNode.count:lab") countLabel: Label;
  @ncg({ path: "windowNode.less", type: "touch_count_node" }) lessButton: TouchCountNode;
  @ncg({ path: "windowNode.more", type: "touch_count_node" }) moreButton: TouchCountNode;
  private maxCount = 1;

  override onLoad() {
    super.onLoad();
    this.lessButton.setParams({ oneCall: () => this.choose(this.count - 1) });
    this.moreButton.setParams({ oneCall: () => this.choose(this.count + 1) });
  }

  override onShow(selection: BoxesSelection) {
    super.onShow(selection);
    this.maxCount = selection.maxCount;
    this.choose(this.maxCount);
  }

  /** Selects nothing at first, so that a hasty tap doesn't spend all boxes on an unwanted reward. */
  protected override getInitialSelection() {
    return -1;
  }

  @ccg("windowNode.max:but")
  onClickMax() {
    this.choose(this.maxCount);
  }

  private choose(count: number) {
    this.count = Math.max(1, Math.min(this.maxCount, count));
    this.countLabel.text = `${this.count}/${this.maxCount}`;
    this.lessButton.setAvailable(this.count > 1);
    this.moreButton.setAvailable(this.count < this.maxCount);
  }
}
