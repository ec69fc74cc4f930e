import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataByteRecorder } from "#scripts/game_data/gamedata_byte_recorder";
import type { ScrollTarget } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { DrawItem, getPools } from "./draw_item";
import { parseDrawRewards } from "./draw_rewards";

/**
 * Position of a visitor that players can find here during the crossover event, in the corner of the first
 * card.
 */
const HIDDEN_VISITOR = { index: 0, pos: { x: 305, y: 393 }, scale: { x: 0.66, y: 0.66 } };

/** The pools in a list. This is another layout of `zhtw_draw_view`, which is the page that the shop shows. */
@component("draw_view")
export class DrawView extends BaseView {
  static readonly resPath = "prefab/hall/draw/draw_view";

  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg("record") recordNode: Node;
  private isStale = false;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.Draw_Card, this.showRewards, this);
    Notifier.listen(GameEventType.DRAW_UPDATE, this.refresh, this);
    Notifier.listen(GameEventType.DRAW_REWARDS, this.showRewards, this);
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onNewHour, this);
    Notifier.listen(GameEventType.GUIDE_AUTO_SCROLL, this.onAutoScroll, this);
    registerGuideTargets(this, { draw: ({ index }) => this.getPoolItem(index)?.getGuideNode() });
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.node });
    this.recordNode.active = core.Frame.isShowRecordNode() || GameDataByteRecorder.test;
    this.scheduleOnce(() => {
      this.list.createCellListByData(getPools());
      Notifier.trigger(GameEventType.GUIDE_TRY_START);
    });
  }

  override onEnable() {
    super.onEnable();
    if (this.isStale) this.refresh();
  }

  private getPoolItem(index: number) {
    return this.list.node.getComponentsInChildren(DrawItem)[index];
  }

  private refresh() {
    this.isStale = false;
    const cards = getPools();
    for (const [index, item] of this.list.node.getComponentsInChildren(DrawItem).entries())
      if (cards[index]) item.updateView(index, cards[index]);
  }

  /** Updates the pools as soon as the page is visible, because the daily reset renews ads and free draws. */
  private onNewHour() {
    if (this.node.activeInHierarchy) this.refresh();
    else this.isStale = true;
  }

  private onAutoScroll({ name, index = 0 }: ScrollTarget) {
    if (name === "draw_view") this.list.scrollToIndexItem(index);
  }

  private showRewards({ Rewards }: { Rewards?: unknown }) {
    if (Rewards && this.node.activeInHierarchy)
      openWindow("draw_reward_window", { rewards: parseDrawRewards(Rewards) });
  }
}
