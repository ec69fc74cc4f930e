import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Delay before the list scrolls to the player's own row, in seconds. */
const SCROLL_DELAY_SECONDS = 0.3;

/** Base of the windows with a list of rewards, which scrolls to the player's own row. */
export abstract class PartyRewardList extends PopUp {
  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  private ownIndex = 0;

  protected showRows(rows: readonly unknown[], index: number) {
    this.ownIndex = index;
    this.list.clearCellList();
    this.list.createCellListByData(rows);
    this.scheduleOnce(this.scrollToOwnRow, SCROLL_DELAY_SECONDS);
  }

  private scrollToOwnRow() {
    this.list.scrollToIndexItem(this.ownIndex);
  }
}
