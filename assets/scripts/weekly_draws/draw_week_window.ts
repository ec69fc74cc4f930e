import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { showBadges } from "#scripts/commons/badges/badges";

/** Two pages: the tasks of a week of summons, and its shop. */
export abstract class DrawWeekWindow extends BaseWindow {
  override displayType = DisplayType.FullCover;

  @ncg("tabs.tab1.redpoint") taskPoint: Node;
  @ncg("tabs.tab2.redpoint") storePoint: Node;

  /** Of the tasks, and of the shop. */
  protected abstract readonly badgeKeys: readonly [string, string];

  override onLoad() {
    super.onLoad();
    const [task, store] = this.badgeKeys;
    showBadges({ [task]: this.taskPoint, [store]: this.storePoint });
  }

  @ccg("top.back:but")
  onClickClose() {
    this.close();
  }
}
