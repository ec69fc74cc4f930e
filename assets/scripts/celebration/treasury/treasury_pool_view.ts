import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { TreasuryBarType } from "#scripts/game_data/rules/treasury_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { TreasuryData } from "./treasury_data";
import { TreasuryPoolItem } from "./treasury_pool_item";

const CELL_STEP = 104;
/** Speed in units per second. */
const SCROLL_SPEED = 26;

/** The remaining rewards of the super treasury, which pass by in an endless loop. */
@component("treasury_pool_view")
export class TreasuryPoolView extends BaseComponent {
  static override readonly values = ["itemPrefab"];

  declare itemPrefab: Prefab;
  @ncg("view") view: Node;
  private items: TreasuryPoolItem[] = [];
  private count = 0;
  private scrollOffset = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TREASURY_REWARD_REFRESH, this.updateView, this);
  }

  updateView() {
    const rewards = TreasuryData.getRemainReward(TreasuryBarType.super);
    this.count = rewards.length;
    for (const [i, reward] of rewards.entries()) {
      this.items[i] ??= this.addItem();
      this.items[i].updateView(reward);
    }
    for (const [i, item] of this.items.entries()) item.node.active = i < rewards.length;
    this.updatePositions();
  }

  override update(seconds: number) {
    this.scrollOffset += SCROLL_SPEED * seconds;
    this.updatePositions();
  }

  private addItem() {
    const item = GF.addScriptComponent(GF.instantiate(this.itemPrefab), TreasuryPoolItem);
    this.view.addChild(item.node);
    return item;
  }

  private updatePositions() {
    const length = this.count * CELL_STEP;
    if (length === 0) return;
    const start = -(this.view.width + CELL_STEP) / 2;
    for (const [i, { node }] of this.items.entries())
      node.x = start + ((((i * CELL_STEP - this.scrollOffset) % length) + length) % length);
  }
}
