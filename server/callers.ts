import type { IncomingMessage } from "node:http";
import { isIP, isIPv6 } from "node:net";
import { hostname } from "node:os";
import { warnOnce } from "./guarded";

const THIS_MACHINE = /^(localhost|127(\.\d+){3}|\[?::1\]?)$/;

export const isThisMachine = (address = "") => THIS_MACHINE.test(address.replace("::ffff:", ""));

/**
 * What a proxy on this machine says of the client for whom it asks. From anybody else it would be a mere claim, and so
 * is all that the proxy was told itself: its own word comes last.
 */
function toldByProxy({ headers, socket }: IncomingMessage, about: "for" | "proto") {
  if (!isThisMachine(socket.remoteAddress) && socket.remoteAddress !== socket.localAddress) return undefined;
  return String(headers[`x-forwarded-${about}`] ?? "")
    .split(",")
    .at(-1)
    ?.trim();
}

/** The address of the client's machine. */
export const machineOf = (request: IncomingMessage) =>
  toldByProxy(request, "for") || request.socket.remoteAddress;

/**
 * Whether the client came by https, which only a proxy can speak here. Not every proxy knows it or is believed, but
 * browsers name the page with each login and socket, and let one that came by https open encrypted sockets only.
 */
export const isEncrypted = (request: IncomingMessage) =>
  toldByProxy(request, "proto") === "https" || Boolean(request.headers.origin?.startsWith("https:"));

/**
 * The same for all addresses that one person can take by himself: whoever has one with colons has all those whose first
 * half is alike.
 */
export function homeOf(address: string) {
  const plain = address.replace("::ffff:", "");
  if (!isIPv6(plain)) return plain;
  const zeros = "0:".repeat(9 - plain.split(":").length);
  return plain.replace("::", `:${zeros}`).split(":", 4).join(":");
}

/** The names of this machine in its own network, and the one that its operator gives it. */
export function ownNames() {
  const full = hostname().toLowerCase();
  const [short] = full.split(".");
  return [full, short, `${short}.local`, process.env.NAME?.toLowerCase() ?? ""].filter(Boolean);
}

const nameIn = (address: string) => (URL.canParse(address) ? new URL(address).hostname : "");

/**
 * Browsers let any page open a socket to any address, and tell from where the page came. A stranger can point a name of
 * his at this machine, but no number, nor can he show a certificate for somebody else's name.
 */
export function isOwnPage(request: IncomingMessage) {
  const { origin, host } = request.headers;
  if (origin === undefined) return true;
  const [page, asked] = [nameIn(origin), nameIn(`http://${host}`)];
  if (ownNames().includes(page)) return true;
  if (THIS_MACHINE.test(page) && THIS_MACHINE.test(asked)) return true;
  const isNumber = isIP(page.replace(/[[\]]/g, "")) > 0;
  return page !== "" && page === asked && (isNumber || isEncrypted(request));
}

/** Whoever forgot `NAME` keeps out all who use that name. Anybody can send one: only a plain one gets into the log. */
export function hintAtName({ headers: { origin = "" } }: IncomingMessage) {
  const page = nameIn(origin);
  if (isIP(page) || THIS_MACHINE.test(page) || !/^[a-z\d.-]{1,100}$/.test(page)) return;
  warnOnce(
    "A page was refused whose name is not known as this machine's. If it is yours, start the game with it as NAME:",
    page,
  );
}

/** Players only read that they have no connection, whatever the proxy in front of the game has kept from it. */
export function hintAtProxy({ headers }: IncomingMessage) {
  const { origin = "", host } = headers;
  const [page, asked] = [nameIn(origin), `${origin.split("//")[0]}//${host}`];
  // Without the port of the page, players are led to another one.
  const isSame = URL.canParse(asked) && new URL(asked).origin === origin;
  const isHostLost = page !== "" && !THIS_MACHINE.test(page) && !isSame;
  const lacking = headers["sec-websocket-key"] ? "Upgrade" : isHostLost && "Host";
  if (lacking)
    warnOnce(
      `If nobody gets in, the web server in front of the game has to pass on "${lacking}": see docs/host.md.`,
    );
}
