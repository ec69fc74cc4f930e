import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItem } from "#scripts/global/items/reward_item";
import draw from "./gamedata_draw_role_legend";
import { getConditionText, isConditionMet } from "./legend_condition";

/** A legendary gloop that the player can choose. */
@component("draw_role_legend_select_item")
export class DrawRoleLegendSelectItem extends BaseComponent {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_legend_select_item";

  @ncg({ path: "reward_item", comp: RewardItem, type: RewardItem }) reward: RewardItem;
  /** Marks the legend that is guaranteed now. */
  @ncg("equip") equippedMark: Node;
  /** Marks the legend that is selected in this window. */
  @ncg("selected") selectedMark: Node;
  @ncg("lock") lock: Node;
  private row: TableRow<"LegendDrawCardData"> | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.DrawRoleLegendRewardSelect, this.showLegendStatus, this);
    Notifier.listen(FrameEvent.DrawRoleLegendRewardChange, this.showLegendStatus, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showLegendStatus, this);
  }

  initData(row: TableRow<"LegendDrawCardData">) {
    this.initParse();
    this.row = row;
    this.reward.init({ data: { item: row.itemId, count: 0 }, noClick: true });
    this.showLegendStatus();
  }

  @ccg("btn")
  onClick() {
    if (!this.row) return;
    const { itemId, UnlockCondition } = this.row;
    if (!isConditionMet(UnlockCondition)) return GF.showTip(getConditionText(UnlockCondition));
    draw.selectedItem = itemId;
    Notifier.trigger(FrameEvent.DrawRoleLegendRewardSelect, { itemId });
  }

  private showLegendStatus() {
    if (!this.row) return;
    const { itemId, UnlockCondition } = this.row;
    this.equippedMark.active = itemId === draw.getEquipRewardId();
    this.selectedMark.active = itemId === draw.selectedItem;
    this.lock.active = !isConditionMet(UnlockCondition);
  }
}
