import { core } from "#scripts/client_core/modules/core_module";

/**
 * Plays replays of fights for headless clients. `HeadlessHost` provides it, because the battle logic can't
 * import it. The app has none.
 */
interface Replays {
  play(report: readonly unknown[]): void;
}

export const getReplays = () => core.getModule("ReplayFight" as string, false) as Replays | undefined;
