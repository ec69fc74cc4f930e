import { ask } from "./ask";
import type { MessageName } from "./client_protocols";

const asked = new Set<string>();

/**
 * Like `ask`, for what a second tap must not do again. Nothing comes back while the same request still waits for its
 * answer.
 */
export async function askOnce<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof ask<Name>>[1] = {},
) {
  const request = name + JSON.stringify(fields);
  if (asked.has(request)) return undefined;
  asked.add(request);
  const answer = await ask(name, fields);
  asked.delete(request);
  return answer;
}
