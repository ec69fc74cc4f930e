import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { showBadge } from "#scripts/commons/badges/badges";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CelebrationActsData } from "./celebration_acts_data";
import { CelebrationViewConfig } from "./celebration_config";
import type { CelebrationPart } from "./celebration_data";

/** An icon that opens a part of the celebration. */
@component("celebration_theme_icon_item")
export class CelebrationThemeIconItem extends BaseView {
  @ncg("selected") selected: Node;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("title:lab") title: Label;
  @ncg("redpoint") redpoint: Node;
  private index = -1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.CELE_THEME_SELECT, this.showSelection, this);
  }

  updateView(index: number, { ActType, Name }: CelebrationPart) {
    this.index = index;
    this.showSelection();
    const view = CelebrationViewConfig.get(ActType);
    if (!view) Log.e(this._TAG, "没有对应活动的红点！=>", ActType);
    showBadge(this.redpoint, view?.redKey);
    this.title.text = Name;
    GF.setTexture(this.icon, `images/hall/celebration/icon/${ActType}`);
  }

  @ccg("")
  onClickBtn() {
    if (CelebrationActsData.selectedIndex === this.index) return;
    CelebrationActsData.selectedIndex = this.index;
    Notifier.trigger(GameEventType.CELE_THEME_SELECT, this.index);
  }

  private showSelection() {
    this.selected.active = CelebrationActsData.selectedIndex === this.index;
  }
}
