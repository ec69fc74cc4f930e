import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { FightEventType } from "#scripts/fight/fight_events";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { BlessingData, isBlessingActive } from "./blessing_data";

/** Hall icon of the blessings. Three small icons on it show which blessings are active. */
@component("blessing_buff_entrance")
export class BlessingBuffEntrance extends BaseComponent {
  readonly opens = "blessing_window";
  @ncg({ path: "inner:but", type: "Sprite" }) button: Sprite;
  @ncg("inner:but.redpoint") redpoint: Node;
  @ncg({ path: "inner:but.gold", type: "Sprite" }) gold: Sprite;
  @ncg({ path: "inner:but.attack", type: "Sprite" }) attack: Sprite;
  @ncg({ path: "inner:but.cooldown", type: "Sprite" }) cooldown: Sprite;

  init() {
    registerGuideTargets(this, { blessing: () => this.node });
    Notifier.listen(GameEventType.BLESSING_BUFF_STATE, this.updateIcon, this);
    // Update the icon every second, because no event reports that a blessing has expired.
    this.schedule(this.updateIcon, 1);
    this.onUpdateUI();
    if (!this.node.active) Notifier.listen(FightEventType.BEGIN, this.onUpdateUI, this);
    this.updateIcon();
  }

  onUpdateUI() {
    this.node.active = SystemLock.isUnlock(SystemTargetType.BLESSING_ICON);
    if (this.node.active) Notifier.ignore(FightEventType.BEGIN, this.onUpdateUI, this);
  }

  refreshIcon(id: number, sprite: Sprite) {
    sprite.gray = !isBlessingActive(id);
    return !sprite.gray;
  }

  updateIcon() {
    const activeStates = [
      this.refreshIcon(1, this.gold),
      this.refreshIcon(2, this.attack),
      this.refreshIcon(3, this.cooldown),
    ];
    // Gray out the icon while a blessing is active, so that it only stands out when none is.
    this.button.gray = activeStates.some(Boolean);
    this.redpoint.active = BlessingData.isBlessingRed();
  }

  @ccg("inner:but")
  onClickBtn() {
    openWindow(this.opens);
  }
}
