import { neighbour } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";

/* Both load after the start of the game, and tests run without them: they are looked up when they are needed. */

interface ShareService {
  /** With what the game was opened last; the values come from whoever sent the invitation. */
  wxQuery?: Record<string, unknown>;
  /** A share is under way. */
  isShare?: boolean;
  /** When the game went to the background, in milliseconds of the device; 0 for never. */
  startTime?: number;
  /** Decides how the share under way ended. */
  handleSNSShare(): void;
}

export const share = () => core.getModule("Share" as string, false) as ShareService | undefined;

/** The player's record; empty until the login has filled it. */
export function playerRecord() {
  const business = neighbour("GameDataPlayer");
  return business?.getGamePlayer();
}
