import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { AccumulateStatus } from "./gamedata_welfares";

/** A gift with a condition, and a button that leads to where the condition can be met. */
export interface ConditionalGift {
  title: string;
  note: string;
  content: readonly string[];
  status: AccumulateStatus;
  /** Text of the button that calls `go`. */
  goText: string;
  go(): void;
  claim(): void;
}

/** Scale of the rewards. More than three only fit at a smaller one. */
const getRewardScale = (count: number) => (count > 3 ? 0.62 : 0.76);
/** Y position of the title if there is a note below it. Otherwise the title is centered. */
const TITLE_Y_WITH_NOTE = 22;

@component("daily_discount_cell")
export class DailyDiscountCell extends CommonTableCell {
  @ncg("title:lab") title: Label;
  @ncg("note:lab") noteLabel: Label;
  @ncg("rewards") rewards: Node;
  @ncg({ path: "go:but", type: "Node" }) goButton: Node;
  @ncg("go:but.face.label:lab") goText: Label;
  @ncg({ path: "claim:but", type: "Node" }) claimButton: Node;
  @ncg("done") done: Node;
  private gift: ConditionalGift | undefined = undefined;

  override updateView(_index: number, gift: ConditionalGift) {
    const isSame = this.gift?.content === gift.content;
    this.gift = gift;
    this.title.text = gift.title;
    this.title.node.y = gift.note ? TITLE_Y_WITH_NOTE : 0;
    this.noteLabel.text = gift.note;
    this.goText.text = gift.goText;
    this.goButton.active = gift.status === AccumulateStatus.notCompelte;
    this.claimButton.active = gift.status === AccumulateStatus.canTake;
    this.done.active = gift.status === AccumulateStatus.hasTaken;
    if (isSame) return;
    showItems(this.rewards, gift.content, { scale: getRewardScale(gift.content.length) });
  }

  @ccg("go:but")
  onClickGo() {
    this.gift?.go();
  }

  @ccg("claim:but")
  onClickClaim() {
    this.gift?.claim();
  }
}
