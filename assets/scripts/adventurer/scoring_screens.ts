import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

const MAIN_WINDOW = "ultimate_adventurer_window";

/**
 * Opens the feature where points are earned: "target" or "target:parameter". The event's windows close, and
 * the main one opens again afterwards.
 */
export function openScoringScreen(
  destination: string,
  eventWindows: readonly ComponentName[] = [MAIN_WINDOW],
) {
  const [target, parameter] = destination.split(":");
  if (!target) return;
  // Pacts are on a page of the hall, not in a window, so the windows above it have to be closed.
  if (target === JumpTarget.Contract) closeAllWindows();
  Jump.to(target, parameter, {
    onJumpCheck(code) {
      if (code === 0) for (const window of eventWindows) ViewFactory.closeWindow(window);
    },
    onViewClosed() {
      openWindow(MAIN_WINDOW);
      // Update the ranking, because the player may have won points.
      void UltimateAdventurerData.getRankInfo();
    },
  });
}
