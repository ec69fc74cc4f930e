import { ccg } from "#scripts/client_core/binding/node_decorator";
import type { AnyEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** A button in the hall that opens a feature. It is shown while the feature is available to the player. */
export abstract class HallEntrance extends BaseComponent {
  /** System that has to be unlocked first. */
  protected readonly lock: string | undefined = undefined;

  /** Called once by the hall. `events` are those that may show or hide the button. */
  init(events: readonly (AnyEvent | undefined)[] = []) {
    for (const event of [GameEventType.SYSTEM_UNLOCK, ...events])
      if (event) Notifier.listen(event, this.refresh, this);
    this.refresh();
  }

  protected refresh() {
    this.node.active = (!this.lock || SystemLock.isUnlock(this.lock)) && this.isOpen();
  }

  /** Additional condition for showing the button. */
  protected isOpen() {
    return true;
  }

  protected abstract enter(): void;

  @ccg("inner:but")
  onClick() {
    this.enter();
  }
}
