import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { gameTables } from "#scripts/client_core/modules/game_tables";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import type { BoxRow } from "#scripts/global/items/item_rows";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { SelectRewardItem } from "#scripts/global/items/select_reward_item";

interface Selection {
  boxCfg: BoxRow;
  /** The player is to choose; else the window only shows what is in the box. */
  showGet: boolean;
  /** Gets the chosen place and item, or no item when the player gave up. */
  callback?(answer: { index: number; itemId: number; sure: boolean }): void;
}

/** As many fit side by side. */
const MOST_FIXED = 4;

/** Lets the player take one of the things in a box. */
@component("select_reward_window")
export class selectRewardWindow extends BaseWindow {
  static readonly resPath = "prefab/common/select_reward/select_reward_window";
  static override readonly values = ["preItem"];

  override mask = 100;
  /** Of a single reward. */
  preItem: Prefab | undefined = undefined;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.ScrollView", type: "ScrollView" }) list: ScrollView;
  @ncg("windowNode.ScrollView.view.content") content: Node;
  @ncg("windowNode.sure_btn") sureButton: Node;
  @ncg("windowNode.cancel_btn") cancelButton: Node;
  @ncg("windowNode.close_btn") closeButton: Node;
  private rewards: { itemId: number; count: number }[] = [];
  private cells: SelectRewardItem[] = [];
  private index = -1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_REWARD, this.onSelect, this);
  }

  override onShow({ boxCfg, showGet }: Selection) {
    this.sureButton.active = this.cancelButton.active = showGet;
    this.closeButton.active = !showGet;
    const table = gameTables()?.BoxRewardConfigData;
    this.rewards = boxCfg.rewards.flatMap((id) => {
      const row = table?.getOne(id);
      return row ? { itemId: row.itemId, count: row.fix } : [];
    });
    this.showCells(showGet);
    this.onSelect(showGet ? 0 : -1);
    this.list.scrollToLeft();
    this.list.locked = this.rewards.length <= MOST_FIXED;
  }

  override onHideFinish() {
    for (const { holder } of this.cells) RewardItemFactory.putFromParent(holder);
  }

  @ccg("windowNode.sure_btn")
  onClickSure() {
    if (!this.isShow) return;
    const { showGet, callback } = this.showParam as Selection;
    if (showGet && this.index < 0) return GF.showTip("i18n_839");
    const { index, rewards } = this;
    // Whoever asked may want to open the next box.
    this.close();
    if (showGet) callback?.({ index, itemId: rewards[index].itemId, sure: true });
  }

  @ccg(["windowNode.cancel_btn", "windowNode.close_btn"])
  onClickCancel() {
    if (!this.isShow) return;
    const { callback } = this.showParam as Selection;
    this.close();
    callback?.({ index: this.index, itemId: 0, sure: false });
  }

  private showCells(showGet: boolean) {
    this.onHideFinish();
    this.content.destroyAllChildren();
    if (!this.preItem) return;
    const { preItem } = this;
    this.cells = this.rewards.map((reward, index) => {
      const cell = GF.addScriptComponent(GF.instantiate(preItem), SelectRewardItem);
      this.content.addChild(cell.node);
      cell.intData({ reward, showGet }, index);
      return cell;
    });
  }

  private onSelect(index: number) {
    this.index = index;
    for (const cell of this.cells) cell.showChosen(index);
  }
}
