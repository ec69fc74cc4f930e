import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";

/**
 * Triggers an update every second while the mine is visible, for the countdown to the next pickaxe and the
 * number of pickaxes.
 */
@component("mine_tiegao_recovery_comp")
export class MineTiegaoRecoveryComp extends BaseComponent {
  override onEnable() {
    super.onEnable();
    this.schedule(this.notify, 1);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.notify);
  }

  private notify() {
    Notifier.trigger(GameEventType.MINE_RECOVERY_UPDATE);
  }
}
