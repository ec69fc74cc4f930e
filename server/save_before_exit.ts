import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";

const RETRY_DELAY_MS = 2 * TIME_ONE_SEC;

/** Blocks the whole process, because nothing asynchronous runs any more while it exits. */
const block = (milliseconds: number) =>
  void Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, milliseconds);

/**
 * Saves the players when the process exits. If that fails, as on a full disk, it retries for a minute, because
 * systemd kills a service after 90 seconds. Then the process exits with code 1. `save` returns whether
 * everything was saved.
 */
export function saveBeforeExit(save: () => boolean, pause: (milliseconds: number) => void = block) {
  if (save()) return;
  const deadline = clock.steady() + TIME_ONE_MIN_MSEC;
  console.error(
    "The players can't be saved, so the server doesn't stop yet. Remove the cause within a minute, such as a full disk. Otherwise everything since the first failure is lost.",
  );
  while (clock.steady() < deadline) {
    pause(RETRY_DELAY_MS);
    if (save()) return;
  }
  console.error("The server stops without saving the players. They lose everything since the first failure.");
  process.exitCode = 1;
}
