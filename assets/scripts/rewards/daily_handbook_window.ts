import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { showPulsingBadge } from "#scripts/commons/rewards/pulsing_badge";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";

const { DAILY_TASK_ICON, WEEK_BATTLE_PASS, GUIDE_BOOK } = SystemTargetType;
const WEEK_PATH = "toggleContainer.toggle_week_battle_pass";
const BOOK_PATH = "toggleContainer.toggle_handbook";

/** The daily tasks, the week pass and the collection book. */
@component("daily_handbook_window")
export class DailyHandbookWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/handbook/daily_handbook_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.ScreenRightInto;
  override autoRelease = false;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.toggleContainer", type: "tab_container" }) tabs: TabContainer;
  @ncg({ path: "window.toggleContainer.toggle_daily.redpoint", comp: BreatheAnim, type: BreatheAnim })
  redpoint: BreatheAnim;
  @ncg({ path: "window.toggleContainer.toggle_daily.adpoint", comp: BreatheAnim, type: BreatheAnim })
  adpoint: BreatheAnim;
  @ncg(`window.${WEEK_PATH}.open`) weekOpenMark: Node;
  @ncg(`window.${WEEK_PATH}.open.redpoint`) weekRedpoint: Node;
  @ncg(`window.${BOOK_PATH}.open`) bookOpenMark: Node;
  @ncg(`window.${BOOK_PATH}.open.redpoint`) bookRedpoint: Node;

  override onLoad() {
    super.onLoad();
    this.tabs.initLock({ 0: DAILY_TASK_ICON, 1: WEEK_BATTLE_PASS, 2: GUIDE_BOOK });
    showBadges({
      [RedDotKey.WeekBattlePass]: this.weekRedpoint,
      [RedDotKey.Handbook]: this.bookRedpoint,
    });
    Notifier.listen(GameEventType.DAILY_TASK_REDPOINT, this.updateDailyRedpoint, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLocks, this);
  }

  override onEnable() {
    super.onEnable();
    this.updateLocks();
    this.updateDailyRedpoint();
  }

  /** Links to this window are about the daily tasks, so it always opens with their tab. */
  override onShow() {
    this.tabs.changeTab(0);
  }

  @ccg("window.close")
  onClickClose() {
    this.close();
  }

  /** Updates the badges. For players who watch no ads, a reward for a video counts like any other. */
  updateDailyRedpoint() {
    const { dailyTaskRedpoint, dailyTaskAdpoint } = GameDataTask;
    const isFree = dailyTaskRedpoint || (dailyTaskAdpoint && GameDataTask.isFreeAd());
    showPulsingBadge(this.redpoint, isFree);
    showPulsingBadge(this.adpoint, dailyTaskAdpoint && !isFree);
  }

  /** Hides the badges of locked tabs. */
  private updateLocks() {
    this.weekOpenMark.active = SystemLock.isUnlock(WEEK_BATTLE_PASS);
    this.bookOpenMark.active = SystemLock.isUnlock(GUIDE_BOOK);
  }
}
