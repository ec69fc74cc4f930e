import { clock } from "#engine/clock";
import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { tween, tweens } from "#engine/tween";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { RedDotComp } from "#scripts/commons/badges/red_dot_comp";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataByteRecorder } from "#scripts/game_data/gamedata_byte_recorder";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { TabsPageView } from "#scripts/global/lists/tabs_page_view";
import { showLock } from "#scripts/global/widgets/show_lock";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { DrawAltar } from "./draw_altar";
import { POOLS } from "./draw_const";
import { getPools } from "./draw_item";
import { type DrawReward, parseDrawRewards } from "./draw_rewards";
import { GameDataDraw } from "./gamedata_draw";
import { DollarCoinSpin } from "./zhtw_draw";
import { Zhtw_DrawItem } from "./zhtw_draw_item";
import { Zhtw_DrawItemProgress } from "./zhtw_draw_item_progress";

const WIDTH = 720;
const REWARDS_WINDOW = "zhtw_draw_reward_window";
/** Seconds from the start of the draw's animation until the results are shown. */
const DRAW_ANIMATION_SECONDS = 1.3;
/** Seconds from the start of the draw's animation until the altar is reset. */
const ALTAR_RESET_SECONDS = 1.5;
/**
 * Position of a visitor that players can find here during the crossover event, among the items on the shelf
 * in the shop's background.
 */
const HIDDEN_VISITOR = { index: 0, pos: { x: 207, y: 113 } };

/** The first page of the shop. It shows one pool at a time, on an altar. */
@component("zhtw_draw_view")
export class Zhtw_DrawView extends TabsPageView {
  static readonly resPath = "prefab/hall/draw_zhtw/zhtw_draw_view";

  @ncg("content") content: Node;
  @ncg({ list: "content.pool[1-3]", type: "Node" }) pools: Node[];
  @ncg({ list: "content.pool[1-3].altar", comp: DrawAltar, type: DrawAltar }) altars: DrawAltar[];
  @ncg({ list: "content.pool[1-3].card", comp: Zhtw_DrawItem, type: Zhtw_DrawItem }) cards: Zhtw_DrawItem[];
  @ncg({ list: "content.pool[1-3].progress", comp: Zhtw_DrawItemProgress, type: Zhtw_DrawItemProgress })
  progresses: Zhtw_DrawItemProgress[];
  @ncg({ list: "tickets.ticket[1-3]", type: "Node" }) tickets: Node[];
  @ncg({ list: "pools.Toggle[1-3]", type: "Toggle" }) toggles: Toggle[];
  @ncg("record") recordNode: Node;
  selectIndex = -1;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.Draw_Card, this.showRewards, this);
    Notifier.listen(GameEventType.DRAW_REWARDS, this.showRewards, this);
    Notifier.listen(GameEventType.DRAW_UPDATE, this.redraw, this);
    Notifier.listen(GameEventType.DRAW_RED_UPDATE, this.updateTabs, this);
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onNewHour, this);
    registerGuideTargets(this, {
      draw: ({ index }) => this.cards[index]?.getGuideNode(),
      zhtw_shop_draw_tab: ({ index }) => this.toggles[index]?.node,
    });
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.node });
    this.recordNode.active = core.Frame.isShowRecordNode() || GameDataByteRecorder.test;
  }

  override onEnable() {
    super.onEnable();
    DollarCoinSpin.drawSwitch = true;
    this.selectIndex = DollarCoinSpin.jumpIndex;
    DollarCoinSpin.jumpIndex = 0;
    // Wait a frame, because the pools are activated after the page.
    this.scheduleOnce(() => {
      this.updateView();
      Notifier.trigger(GameEventType.GUIDE_TRY_START);
    });
  }

  @ccg(POOLS.map((_pool, index) => ({ node: `pools.Toggle${index + 1}`, customEventData: index })))
  onClickPool(_event: unknown, index: number) {
    if (index === this.selectIndex) return;
    if (this.cards[index].isUnlock()) {
      this.selectIndex = index;
      this.updateView(0.2);
      return;
    }
    GF.showTip(this.cards[index].getLockDesc());
    this.checkToggle();
  }

  updateView(slideSeconds = 0) {
    this.checkToggle();
    const data = getPools();
    for (const index of data.keys()) {
      this.cards[index].updateView(index, data[index]);
      this.progresses[index].updateView(index, data[index]);
      this.tickets[index].active = index === this.selectIndex;
    }
    this.updateTabs();
    this.slideTo(-WIDTH * this.selectIndex, slideSeconds);
    this.altars[this.selectIndex].fadeIn();
  }

  /** Slides to a pool. Afterwards, the others are hidden, because a wide window would show them as well. */
  private slideTo(x: number, seconds: number) {
    const hideOtherPools = () => {
      for (const [index, pool] of this.pools.entries()) pool.active = index === this.selectIndex;
    };
    tweens.stopTarget(this.content);
    if (seconds > 0) {
      for (const pool of this.pools) pool.active = true;
      tween(this.content).to(seconds, { x }, { easing: "circInOut" }).call(hideOtherPools).start();
      return;
    }
    this.content.x = x;
    hideOtherPools();
  }

  private redraw() {
    if (this.selectIndex >= 0) this.updateView();
  }

  /** Updates the pools, because the daily reset renews ads and free draws. */
  private onNewHour() {
    if (this.node.activeInHierarchy) this.redraw();
  }

  private checkToggle() {
    for (const [index, toggle] of this.toggles.entries()) toggle.isChecked = index === this.selectIndex;
  }

  private updateTabs() {
    for (const [index, { drawStringType }] of POOLS.entries()) {
      const { node } = this.toggles[index];
      showLock(node, !this.cards[index].isUnlock());
      const badge = node.find("redpoint");
      badge?.getComponent(RedDotComp)?.setState(GameDataDraw.getRedDotStateByType(drawStringType));
    }
  }

  private showRewards({ Rewards }: { Rewards?: unknown }) {
    const rewards = parseDrawRewards(Rewards);
    DollarCoinSpin.drawSwitch = rewards.length === 0;
    if (rewards.length === 0 || !this.node.activeInHierarchy) {
      DollarCoinSpin.drawSwitch = true;
      return;
    }
    if (ViewFactory.findView(REWARDS_WINDOW).length > 0 && this.isRewardWindowOpen())
      openWindow(REWARDS_WINDOW, { rewards });
    else this.playDraw(rewards);
  }

  private isRewardWindowOpen() {
    return ViewFactory.findView(REWARDS_WINDOW).some((proxy) => proxy.activeInHierarchy);
  }

  /** Shows the result of a draw, after the prize has jumped off the altar. */
  private playDraw(rewards: readonly DrawReward[]) {
    const altar = this.altars[this.selectIndex];
    altar.playDraw();
    getFeature("GuideManager").setBlockTime(clock.now() + DRAW_ANIMATION_SECONDS * 1000);
    // Show the result even if the player leaves the page in the meantime.
    scheduler.once(
      rewards,
      () => {
        getFeature("GuideManager").setBlockTime();
        openWindow(REWARDS_WINDOW, { rewards });
      },
      DRAW_ANIMATION_SECONDS,
    );
    this.scheduleOnce(() => altar.reset(), ALTAR_RESET_SECONDS);
  }
}
