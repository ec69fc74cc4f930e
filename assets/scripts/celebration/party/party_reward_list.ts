import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

/** Seconds until the list goes to where the player is. */
const PAUSE = 0.3;

/** A window with one list. */
export abstract class PartyRewardList extends BaseWindow {
  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  private place = 0;

  protected fill(rows: readonly unknown[], place: number) {
    this.place = place;
    this.list.clearCellList();
    this.list.createCellListByData(rows);
    this.scheduleOnce(this.goToPlace, PAUSE);
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }

  private goToPlace() {
    this.list.scrollToIndexItem(this.place);
  }
}
