import type { IncomingMessage, ServerResponse } from "node:http";

/** Maximum length of a request body in bytes. No honest client sends more. */
const MAX_BODY_BYTES = 1 << 13;

/**
 * Responds with JSON that must not be cached. Pages of any origin may request it, because their requests
 * carry no cookies.
 */
export function sendJson(response: ServerResponse, value: unknown) {
  response.writeHead(200, {
    "content-type": "application/json; charset=utf-8",
    "cache-control": "no-store",
    "access-control-allow-origin": "*",
    // Allows pages of other origins to send JSON, for which browsers ask with a preflight request.
    "access-control-allow-headers": "content-type",
  });
  response.end(JSON.stringify(value));
}

export async function readBody(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = [];
  let length = 0;
  for await (const part of request) {
    length += part.length;
    // Read a request to its end even if it is too long, otherwise the client wouldn't get the response.
    if (length <= MAX_BODY_BYTES) parts.push(part);
  }
  if (length > MAX_BODY_BYTES) throw new Error(`the request body is too long: ${length} bytes`);
  return Buffer.concat(parts).toString();
}
