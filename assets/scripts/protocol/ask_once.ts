import { ask } from "./ask";
import type { MessageName } from "./client_protocols";
import { once } from "./once";

/**
 * Like `ask`, for what a second tap must not do again. Nothing comes back while the same request still waits for its
 * answer.
 */
export const askOnce = <Name extends MessageName>(name: Name, fields: Parameters<typeof ask<Name>>[1] = {}) =>
  once(name + JSON.stringify(fields), () => ask(name, fields));
