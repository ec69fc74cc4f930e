import { host } from "#engine/host/host";

/** The class of the phone app whose static methods take the game's calls. */
export const brigeClassName = "gloops/game/HostBridge";

/** Calls the phone app. It takes texts only, and answers later, by calling `SDK` behind the global "and". */
export function callHost(method: string, ...values: (string | number | undefined)[]) {
  host.call(brigeClassName, method, ...values.map((value) => String(value ?? "")));
}
