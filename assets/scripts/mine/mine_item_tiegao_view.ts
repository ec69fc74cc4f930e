import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { HomelandItemView } from "./homeland_item_view";

/** Shows the number of pickaxes, including those that were just added. */
@component("mine_item_tiegao_view")
export class MineItemTiegaoView extends HomelandItemView {
  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MINE_RECOVERY_UPDATE, this.showCount, this);
  }

  initParams({ itemId }: { itemId: number }) {
    this.itemId = itemId;
    this.showCount();
  }
}
