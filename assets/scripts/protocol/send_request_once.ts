import type { MessageName } from "./client_protocols";
import { runExclusively } from "./run_exclusively";
import { sendRequest } from "./send_request";

/**
 * Like `sendRequest`, for a request that a second tap must not repeat. Returns undefined while the same
 * request is pending.
 */
export const sendRequestOnce = <Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof sendRequest<Name>>[1] = {},
) => runExclusively(name + JSON.stringify(fields), () => sendRequest(name, fields));
