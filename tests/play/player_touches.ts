import { Node } from "#engine/node";
import { touches } from "#engine/touch";
import { GuideUpgradeProp } from "#scripts/commons/guide/guide_def";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallScene } from "#scripts/hall/hall_scene";
import type { OpenGame } from "../support/open_game";

/** Duration of a press, in seconds. Longer presses buy more levels. */
const PRESS_SECONDS = 1;
/** Maximum number of swipes until any upgrade is visible. */
const MAX_SWIPES = 5;

/** A player's touches in the hall. */
export class PlayerTouches {
  constructor(
    private readonly game: OpenGame,
    private readonly hall: HallScene,
  ) {}

  /** Taps the target's node, or scrolls toward it. */
  async tapOrScroll(target: ReturnType<typeof GuideTargetHandler.getTarget>) {
    if (target instanceof Node) return this.game.tap(target);
    const list = this.hall.node.find("main.hall_main_view.bottom.upgrade.view") as Node;
    const { x, y, width, height } = list.worldBox;
    const middle = y + height / 2;
    const step = target === GuideUpgradeProp.ScrollUp ? 25 : -25;
    touches.start(1, x + width / 4, middle);
    for (let i = 1; i <= 5; i++) {
      touches.move(1, x + width / 4, middle + i * step);
      await this.game.play(0.05);
    }
    touches.end(1, x + width / 4, middle + 5 * step);
  }

  async press(button: Node) {
    const { x, y, width, height } = button.worldBox;
    touches.start(1, x + width / 2, y + height / 2);
    await this.game.play(PRESS_SECONDS);
    touches.end(1, x + width / 2, y + height / 2);
  }

  async upgrade(prop: string) {
    const find = () => GuideTargetHandler.getTarget({ type: "upgrade_prop", prop });
    for (let i = 0; i < MAX_SWIPES && !(find() instanceof Node); i++) await this.tapOrScroll(find());
    const button = find();
    if (button instanceof Node) await this.press(button);
  }
}

/**
 * Closes a window, with its own close button if it has one. That button may do more than close the window.
 */
export function closeWindow(window: { close(): void; onClickClose?(): void }) {
  if (window.onClickClose) window.onClickClose();
  else window.close();
}
