import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import gamedata_mine from "./gamedata_mine";

/**
 * Shows how many items of one kind the player has, such as the pickaxes on the homeland page's button for the
 * mine.
 */
@component("homeland_item_view")
export class HomelandItemView extends BaseComponent {
  @ncg({ path: "num:lab", optional: true }) num: Label | undefined;
  @ncg({ path: "icon:spr", optional: true }) icon: Sprite | undefined;
  itemId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.MINE_CD_UPDATE, this.showCount, this);
    if (this.icon && this.itemId) GF.setTexture(this.icon, GF.getLocalItemPath(this.itemId));
  }

  override onEnable() {
    super.onEnable();
    this.showCount();
  }

  private onItemChanged(change?: { itemId: number }) {
    if (!change || change.itemId === this.itemId) this.showCount();
  }

  protected showCount() {
    if (this.num && this.itemId) this.num.text = Util.formatNumber(gamedata_mine.getItemCount(this.itemId));
  }
}
