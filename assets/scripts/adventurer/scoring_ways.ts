import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { Jump, JumpTarget } from "#scripts/global/facts/jump";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

const MAIN = "ultimate_adventurer_window";

/**
 * Leads to where points are won: "target" or "target:parameter". The event's windows go when the feature opens, and
 * the first of them comes back behind it.
 */
export function goScoring(way: string, own: readonly ComponentName[] = [MAIN]) {
  const [target, parameter] = way.split(":");
  if (!target) return;
  // It is no window but a page of the hall.
  if (target === JumpTarget.Contract) closeAllWindows();
  Jump.to(target, parameter, {
    onJumpCheck(code) {
      if (code === 0) for (const window of own) ViewFactory.closeWindow(window);
    },
    onViewClosed() {
      openWindow(MAIN);
      // The points that were won may have brought another place.
      void UltimateAdventurerData.getRankInfo();
    },
  });
}
