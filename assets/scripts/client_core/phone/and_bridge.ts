import { host } from "#engine/host";

/** Class of the phone app whose static methods receive the game's calls. */
export const brigeClassName = "gloops/game/HostBridge";

/**
 * Calls the phone app, which only accepts strings. If it responds, it does so later, by calling a method of
 * `and.SDK`.
 */
export function callHost(method: string, ...values: (string | number | undefined)[]) {
  host.call(brigeClassName, method, ...values.map((value) => String(value ?? "")));
}
