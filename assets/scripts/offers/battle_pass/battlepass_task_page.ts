import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { TabsPageView } from "#scripts/global/lists/tabs_page_view";

/** Tab with the tasks that earn experience for the pass. */
@component("battlepass_task_page")
export class BattlepassTaskPage extends TabsPageView {
  static readonly resPath = "prefab/battlepass/battlepass_task_page";

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.BATTLEPASS_TASK_UPDATE, this.onChange, this);
  }

  override onEnable() {
    super.onEnable();
    this.list.createCellListByData(GameDataTask.getBattlePassTaskList());
  }

  /** One delta triggers the event several times, so rebuild only once. */
  private onChange() {
    this.scheduleOnce(this.rebuild);
  }

  /** Rebuilds the list, and keeps the scroll position. */
  private rebuild() {
    this.list.createCellListByData(GameDataTask.getBattlePassTaskList(), true);
  }
}
