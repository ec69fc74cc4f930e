import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";
import { showPulsingBadge } from "#scripts/commons/rewards/pulsing_badge";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { openWindow } from "#scripts/global/windows/open_window";

const { DAILY_TASK_ICON, GUIDE_BOOK, WEEK_BATTLE_PASS } = SystemTargetType;

/**
 * Whether the icon of the daily tasks also leads to the week pass and the collection book, which have no hall
 * icon of their own.
 */
const leadsToWeekPass = () => Boolean(SystemInfo.smod_week_battle_pass);

function hasBadge(lock: string, key: string) {
  return SystemLock.isUnlock(lock) && Boolean(RedDotSystem.getInstance().getRedDot(key));
}

/** Hall icon of the daily tasks. */
@component("daily_task_entrance")
export class DailyTaskEntrance extends HallEntrance {
  readonly opens = "daily_handbook_window";
  @ncg({ path: "inner:but", type: "Node" }) innerBtn: Node;
  @ncg({ path: "inner:but.redpoint", comp: BreatheAnim, type: BreatheAnim }) redpoint: BreatheAnim;
  @ncg({ path: "inner:but.adpoint", comp: BreatheAnim, type: BreatheAnim }) adpoint: BreatheAnim;

  override onLoad() {
    super.onLoad();
    if (!leadsToWeekPass()) return;
    for (const key of [RedDotKey.WeekBattlePass, RedDotKey.DailyHandbook])
      RedDotSystem.getInstance().follow(key, this.updateRedpoint, this);
  }

  override init() {
    super.init([GameEventType.DAILY_TASK_REDPOINT]);
  }

  protected override refresh() {
    super.refresh();
    this.updateRedpoint();
  }

  protected override isOpen() {
    const locks = leadsToWeekPass() ? [DAILY_TASK_ICON, GUIDE_BOOK, WEEK_BATTLE_PASS] : [DAILY_TASK_ICON];
    return locks.some((lock) => SystemLock.isUnlock(lock));
  }

  /** Updates the badges. For players who watch no ads, a reward for a video counts like any other. */
  updateRedpoint() {
    const { dailyTaskRedpoint, dailyTaskAdpoint } = GameDataTask;
    const isWaiting =
      dailyTaskRedpoint ||
      (leadsToWeekPass() &&
        (hasBadge(GUIDE_BOOK, RedDotKey.DailyHandbook) ||
          hasBadge(WEEK_BATTLE_PASS, RedDotKey.WeekBattlePass)));
    const isVideo = !isWaiting && dailyTaskAdpoint;
    const isFree = isVideo && GameDataTask.isFreeAd();
    showPulsingBadge(this.redpoint, isWaiting || isFree);
    showPulsingBadge(this.adpoint, isVideo && !isFree);
  }

  protected override enter() {
    openWindow(this.opens);
  }
}
