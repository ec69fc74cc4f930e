import { ask } from "./ask";
import type { MessageName } from "./client_protocols";
import { once } from "./once";

/**
 * Like `ask`, for a request that a second tap must not repeat. Returns undefined while the same request is
 * pending.
 */
export const askOnce = <Name extends MessageName>(name: Name, fields: Parameters<typeof ask<Name>>[1] = {}) =>
  once(name + JSON.stringify(fields), () => ask(name, fields));
