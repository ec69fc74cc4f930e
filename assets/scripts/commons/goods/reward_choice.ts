import type { ComponentClass } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { Layout } from "#engine/widgets/layout";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow } from "#scripts/global/items/item_rows";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { SelectRewardItem } from "./select_reward_item";

/** Number of rewards that fit side by side. */
const MAX_WITHOUT_SCROLLING = 4;
/** Gap between rewards that fit side by side. */
const CELL_GAP = 8;
/**
 * Gap between rewards in a list that scrolls. It cuts off the last visible reward, to show that there are
 * more.
 */
const SCROLLING_CELL_GAP = 32;

/** Base of the windows in which the player chooses one of several rewards. */
export abstract class RewardChoice extends BaseWindow {
  static override readonly values = ["preItem"];

  /** Prefab of a single reward. */
  preItem: Prefab | undefined = undefined;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.ScrollView", type: "ScrollView" }) list: ScrollView;
  @ncg("windowNode.ScrollView.view.content") content: Node;
  @ncg({ path: "windowNode.ScrollView.view.content", type: "Layout" }) row: Layout;
  @ncg("windowNode.sure_btn") sureButton: Node;
  @ncg("windowNode.cancel_btn") cancelButton: Node;
  @ncg("windowNode.chosen_name:lab") chosenNameLabel: Label;
  protected rewards: readonly { itemId: number; count: number }[] = [];
  protected index = -1;
  /** Triggered by a tapped reward, with its index. */
  protected readonly choiceEvent: EventName<[index: number]> = GameEventType.SELECT_REWARD;
  protected readonly cellClass: ComponentClass<SelectRewardItem> = SelectRewardItem;
  private cells: SelectRewardItem[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(this.choiceEvent, this.onTapped, this);
  }

  override onHideFinish() {
    for (const { holder } of this.cells) RewardItemFactory.putFromParent(holder);
  }

  /** Shows the rewards. With `showGet` the player can choose one, otherwise only look. */
  protected showChoices(rewards: readonly { itemId: number; count: number }[], showGet: boolean) {
    this.rewards = rewards;
    this.row.spacing = rewards.length <= MAX_WITHOUT_SCROLLING ? CELL_GAP : SCROLLING_CELL_GAP;
    this.showCells(showGet);
    this.onSelect(showGet ? this.getInitialSelection() : -1);
    this.list.scrollToFraction({ x: 0 });
  }

  /** Index that is selected at first; -1 for none. */
  protected getInitialSelection(): number {
    return this.rewards.length > 0 ? 0 : -1;
  }

  private showCells(showGet: boolean) {
    this.onHideFinish();
    this.content.destroyAllChildren();
    const { preItem } = this;
    if (!preItem) return;
    this.cells = this.rewards.map((reward, index) => {
      const cell = GF.addScriptComponent(GF.instantiate(preItem), this.cellClass);
      this.content.addChild(cell.node);
      cell.intData({ reward, showGet }, index);
      return cell;
    });
  }

  /** Selects a reward. A second tap on it shows its details. */
  private onTapped(index: number) {
    if (index !== this.index) return this.onSelect(index);
    GameDataManager.clickItemIntroduce(this.rewards[index].itemId, this.cells[index].holder);
  }

  private onSelect(index: number) {
    this.index = index;
    GF.setNodeGray(this.sureButton, index < 0, true);
    this.chosenNameLabel.text = getItemRow(this.rewards[index]?.itemId)?.name ?? "";
    for (const cell of this.cells) cell.markIfChosen(index);
  }
}
