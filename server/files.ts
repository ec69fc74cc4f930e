import { createReadStream, existsSync, type Stats } from "node:fs";
import { stat } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { extname, join, resolve, sep } from "node:path";
import { pipeline } from "node:stream/promises";
import type { RequestHandler } from "./http";

const contentTypes: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".txt": "text/plain; charset=utf-8",
  ".svg": "image/svg+xml",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".mp3": "audio/mpeg",
};
const compressionSuffixes = { br: ".br", gzip: ".gz" };

/** Shown while no client is built, as during an update. */
const UPDATING_TEXT = "The game is being updated. Please come back in a minute.";

/** Whether a folder contains a built client. */
export const isBuilt = (folder: string) => existsSync(join(folder, "index.html"));

/** Serves a built folder. Sends the compressed version of a file if the build made one. */
export function serveFolder(folder: string): RequestHandler {
  const root = resolve(folder) + sep;
  return async (request, response, { pathname }) => {
    const path = decodePath(pathname);
    const file = join(root, path ?? "");
    const contentType = contentTypes[extname(file)];
    const found = contentType && file.startsWith(root) ? await findFile(file, request) : undefined;
    if (!found) {
      const isStartPage = path === "/index.html";
      // An update removes all files for some seconds, so no cache may keep this response.
      const headers = { "content-type": "text/plain", "cache-control": "no-store" };
      response.writeHead(isStartPage ? 503 : 404, headers);
      response.end(isStartPage ? UPDATING_TEXT : "Not found");
      return;
    }
    const { info, encoding } = found;
    const etag = `"${info.size.toString(36)}-${Math.round(info.mtimeMs).toString(36)}"`;
    response.setHeader("content-type", contentType);
    response.setHeader("vary", "accept-encoding");
    response.setHeader("etag", etag);
    // Only index files keep their name when their content changes, so browsers have to check them.
    const canChange = /index\.(html|json)$/.test(file);
    response.setHeader("cache-control", canChange ? "no-cache" : "public, max-age=31536000, immutable");
    if (request.headers["if-none-match"] === etag) {
      response.writeHead(304).end();
      return;
    }
    if (encoding) response.setHeader("content-encoding", encoding);
    else response.setHeader("accept-ranges", "bytes");
    const part = encoding ? undefined : parseRange(request.headers.range, info.size);
    if (part) response.setHeader("content-range", `bytes ${part.start}-${part.end}/${info.size}`);
    response.setHeader("content-length", part ? part.end - part.start + 1 : info.size);
    response.writeHead(part ? 206 : 200);
    if (request.method === "HEAD") response.end();
    // It is no error if a player disconnects during the transfer.
    else await pipeline(createReadStream(found.file, part), response).catch(() => {});
  };
}

function decodePath(pathname: string): string | undefined {
  try {
    return decodeURIComponent(pathname).replace(/\/$/, "/index.html");
  } catch {
    return undefined;
  }
}

interface FoundFile {
  file: string;
  info: Stats;
  encoding?: string;
}

async function findFile(file: string, request: IncomingMessage): Promise<FoundFile | undefined> {
  const accepted = String(request.headers["accept-encoding"] ?? "");
  for (const [encoding, suffix] of Object.entries(compressionSuffixes)) {
    if (!accepted.includes(encoding)) continue;
    const info = await stat(file + suffix).catch(() => undefined);
    if (info) return { file: file + suffix, info, encoding };
  }
  const info = await stat(file).catch(() => undefined);
  return info?.isFile() ? { file, info } : undefined;
}

/** Parses a `Range` header, with which browsers request parts of sound files. */
function parseRange(header: string | undefined, size: number) {
  const [, from, to] = header?.match(/^bytes=(\d+)-(\d*)$/) ?? [];
  if (from === undefined || Number(from) >= size || (to && Number(to) < Number(from))) return undefined;
  return { start: Number(from), end: Math.min(to ? Number(to) : size - 1, size - 1) };
}
