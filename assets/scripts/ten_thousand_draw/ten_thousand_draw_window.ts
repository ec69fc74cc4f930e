import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { PopUp } from "#scripts/global/windows/pop_up";
import { TenThousandDrawTaskView } from "./ten_thousand_draw_task_view";

/**
 * Unlock condition and banner animations by page. `loop` repeats while the page is open, `turn` plays once
 * when the player switches to it.
 */
const bannerAnimations = [
  { lock: SystemTargetType.TenThousandDrawTask, loop: "UI_fx1", turn: "UI_fx4" },
  { lock: SystemTargetType.TenThousandDrawShop, loop: "UI_fx3", turn: "UI_fx2" },
];

/** Two pages, tasks and shop, which are unlocked separately. */
@component("ten_thousand_draw_window")
export class TenThousandDrawWindow extends PopUp {
  static readonly resPath = "prefab/ten_thousand_draw/ten_thousand_draw_window";
  static readonly dependentAssets = [{ path: TenThousandDrawTaskView.resPath, type: "prefab" }];

  @ncg({ path: "window.toggleContainer", type: "tab_container" }) tabs: TabContainer;
  @ncg("window.toggleContainer.toggle_task.redpoint") taskPoint: Node;
  @ncg("window.toggleContainer.toggle_shop.redpoint") shopPoint: Node;
  @ncg({ path: "window.banner", type: "Skeleton" }) banner: Skeleton;
  private shownPage = -1;

  override onLoad() {
    super.onLoad();
    showBadges({
      [RedDotKey.TenThousandDrawTask]: this.taskPoint,
      [RedDotKey.TenThousandDrawShop]: this.shopPoint,
    });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateTabs, this);
    this.tabs.setOpenTabCallback((index) => this.playBanner(index));
  }

  override onShow() {
    this.updateTabs();
    const first = bannerAnimations.findIndex(({ lock }) => SystemLock.isUnlock(lock));
    if (!SystemLock.isUnlock(bannerAnimations[Math.max(0, this.tabs.getTabIdx())].lock))
      this.tabs.changeTab(first);
    this.playBanner(this.tabs.getTabIdx());
  }

  /** Hides locked tabs, so that their badges don't show either. */
  private updateTabs() {
    for (const [index, { lock }] of bannerAnimations.entries())
      this.tabs.setTabActive(index, SystemLock.isUnlock(lock));
  }

  private playBanner(index: number) {
    const animations = bannerAnimations[index];
    if (!animations || index === this.shownPage) return;
    const isFirst = this.shownPage < 0;
    this.shownPage = index;
    const playLoop = () => this.banner.play(animations.loop, { loop: true });
    if (isFirst) playLoop();
    else this.banner.play(animations.turn).onComplete = playLoop;
  }
}
