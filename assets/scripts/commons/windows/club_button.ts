import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { GF } from "#scripts/global/definitions/global_functions";

/** A native control of the platform, which lies above the canvas. */
interface NativeButton {
  show(): void;
  hide(): void;
  destroy(): void;
}

/**
 * Button of the platform's community for the game. The platform only accepts taps on its own control, which
 * therefore lies above the game's button. Platforms without a community have none.
 */
export class ClubButton {
  private native: NativeButton | undefined;

  constructor(private readonly node: Node) {}

  show() {
    if (!this.node.activeInHierarchy) return;
    this.native ??= core.Device.createGameClubButton(GF.convertNodeToFrameRect(this.node)) as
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
