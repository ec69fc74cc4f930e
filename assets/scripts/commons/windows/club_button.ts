import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { GF } from "#scripts/global/facts/global_functions";

/** A control of the platform, which lies over the picture. */
interface NativeButton {
  show(): void;
  hide(): void;
  destroy(): void;
}

/**
 * The platform's way into the game's community. It wants to be tapped itself, so it lies over our button; platforms
 * without a community have none.
 */
export class ClubButton {
  private native: NativeButton | undefined;

  constructor(private readonly place: Node) {}

  show() {
    if (!this.place.activeInHierarchy) return;
    this.native ??= core.Device.createGameClubButton(GF.convertNodeToFrameRect(this.place)) as
      | NativeButton
      | undefined;
    this.native?.show();
  }

  hide() {
    this.native?.hide();
  }

  destroy() {
    this.native?.destroy();
    this.native = undefined;
  }
}
