import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { SystemTargetType } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { openWindow } from "#scripts/global/windows/open_window";

/** The way to the tasks of the day. */
@component("daily_task_entrance")
export class DailyTaskEntrance extends HallEntrance {
  @ncg({ path: "inner:but", type: "Node" }) innerBtn: Node;
  @ncg({ path: "inner:but.redpoint", comp: BreatheAnim, type: BreatheAnim }) redpoint: BreatheAnim;
  @ncg({ path: "inner:but.adpoint", comp: BreatheAnim, type: BreatheAnim }) adpoint: BreatheAnim;
  protected override readonly window = "daily_handbook_window";
  protected override readonly lock = SystemTargetType.DAILY_TASK_ICON;

  override init() {
    super.init([GameEventType.DAILY_TASK_REDPOINT]);
  }

  protected override refresh() {
    super.refresh();
    this.updateRedpoint();
  }

  /** A reward for a video counts like any other for players who watch none. */
  updateRedpoint() {
    const { dailyTaskRedpoint, dailyTaskAdpoint } = GameDataTask;
    const isFree = dailyTaskRedpoint || (dailyTaskAdpoint && GameDataTask.isFreeAd());
    breathe(this.redpoint, isFree);
    breathe(this.adpoint, dailyTaskAdpoint && !isFree);
  }

  protected override enter() {
    openWindow(this.window);
  }
}

function breathe(badge: BreatheAnim, on: boolean) {
  badge.node.active = on;
  if (on) badge.play();
  else badge.stop();
}
