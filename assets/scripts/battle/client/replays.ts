import { core } from "#scripts/client_core/modules/core_module";

/** Shows reports of fights that somebody else computed. It loads after the battle, and only where it is wanted. */
interface Replays {
  play(report: readonly unknown[]): void;
}

export const replays = () => core.getModule("ReplayFight" as string, false) as Replays | undefined;
