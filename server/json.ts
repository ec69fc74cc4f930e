import type { IncomingMessage, ServerResponse } from "node:http";

/** Nobody who means well sends more at once. */
const LONGEST_BODY = 1 << 13;

/** Answers with what is so at this moment. A client from any other address may ask too: no cookie tells who it is. */
export function answerJson(response: ServerResponse, value: unknown) {
  response.writeHead(200, {
    "content-type": "application/json; charset=utf-8",
    "cache-control": "no-store",
    "access-control-allow-origin": "*",
    // Browsers ask first whether they may send JSON.
    "access-control-allow-headers": "content-type",
  });
  response.end(JSON.stringify(value));
}

export async function readBody(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = [];
  let length = 0;
  for await (const part of request) {
    length += part.length;
    // Whoever has more to say is heard to the end, or he would not hear the answer.
    if (length <= LONGEST_BODY) parts.push(part);
  }
  if (length > LONGEST_BODY) throw new Error("the request is too long");
  return Buffer.concat(parts).toString();
}
