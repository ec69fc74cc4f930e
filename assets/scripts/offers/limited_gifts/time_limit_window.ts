import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import gamedata_time_limit, { type ShownOffers } from "./gamedata_time_limit";
import { TimeLimitItem } from "./time_limit_item";

/** Seconds until a new offer, dimmed at first, lights up. */
const DIMMED_SECONDS = 0.4;
const SLIDE_SECONDS = 0.25;

/** All limited offers side by side, scrolled to the first new one. */
@component("time_limit_window")
export class TimeLimitWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/time_limit/time_limit_window";
  static override readonly values = ["itemPre"];

  override mask = 204;
  override clickHide = true;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.list", type: "ScrollView" }) list: ScrollView;
  @ncg("window.list.view.content") content: Node;
  @ncg("l") leftArrow: Node;
  @ncg("r") rightArrow: Node;
  declare itemPre: Prefab;

  override onShow([offers, newIndexes]: ShownOffers) {
    gamedata_time_limit.setWindow(this);
    for (const [index, offer] of offers.entries()) {
      const node = this.content.children[index] ?? this.content.addChild(UIUtils.instantiate(this.itemPre));
      const card = node.getComponent(TimeLimitItem);
      card?.init(offer);
      card?.showMask(newIndexes.includes(index));
    }
    for (const spare of this.content.children.slice(offers.length)) spare.destroy();
    this.leftArrow.active = this.rightArrow.active = offers.length > 1;
    if (newIndexes.length === 0) return;
    this.list.scrollToOffset({ x: newIndexes[0] * this.list.node.width });
    this.scheduleOnce(this.hideMasks, DIMMED_SECONDS);
    gamedata_time_limit.clearNew();
  }

  override onClose() {
    gamedata_time_limit.setWindow();
  }

  @ccg("l")
  onClickLeft() {
    this.slide(-1);
  }

  @ccg("r")
  onClickRight() {
    this.slide(1);
  }

  private hideMasks() {
    for (const node of this.content.children) node.getComponent(TimeLimitItem)?.showMask(false);
  }

  private slide(steps: number) {
    const { width } = this.list.node;
    const current = Math.round(Math.abs(this.list.getScrollOffset().x) / width);
    const last = this.content.children.length - 1;
    this.list.scrollToOffset({ x: Math.max(0, Math.min(last, current + steps)) * width }, SLIDE_SECONDS);
  }
}
