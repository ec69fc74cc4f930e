import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

const MAIN_WINDOW = "ultimate_adventurer_window";

/**
 * Opens a feature in which players earn points. `destination` is its jump target, optionally followed by a
 * parameter, as in "target:parameter". Closes the event's windows, and opens the main one again when the
 * player leaves the feature.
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
