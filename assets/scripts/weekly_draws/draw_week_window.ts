import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showBadges } from "#scripts/commons/badges/badges";
import { Page } from "#scripts/global/windows/page";

/** Two pages of a summon week: its tasks and its shop. */
export abstract class DrawWeekWindow extends Page {
  @ncg("tabs.tab1.redpoint") taskBadge: Node;
  @ncg("tabs.tab2.redpoint") storeBadge: Node;

  /** Badges of the tasks and of the shop. */
  protected abstract readonly badgeKeys: readonly [string, string];

  override onLoad() {
    super.onLoad();
    const [task, store] = this.badgeKeys;
    showBadges({ [task]: this.taskBadge, [store]: this.storeBadge });
  }
}
