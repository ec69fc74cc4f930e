import { core } from "#scripts/client_core/modules/core_module";

/**
 * Plays replays of fights that were simulated elsewhere. Loads after the battle, and only where it is needed.
 */
interface Replays {
  play(report: readonly unknown[]): void;
}

export const getReplays = () => core.getModule("ReplayFight" as string, false) as Replays | undefined;
