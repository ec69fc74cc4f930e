import type { IncomingMessage } from "node:http";
import { isIP, isIPv6 } from "node:net";
import { hostname, networkInterfaces } from "node:os";
import { warnDaily } from "./run_safely";

const LOCAL_HOST = /^(localhost|127(\.\d+){3}|\[?::1\]?)$/;

export const isLocalAddress = (address = "") => LOCAL_HOST.test(address.replace("::ffff:", ""));

/**
 * Returns what a proxy on this machine reports about its client in an `X-Forwarded-` header. Other machines
 * could claim anything there, and so could the client itself, so only the last entry counts: the proxy's own.
 */
function getForwardedValue({ headers, socket }: IncomingMessage, field: "for" | "proto") {
  if (!isLocalAddress(socket.remoteAddress) && socket.remoteAddress !== socket.localAddress) return undefined;
  return String(headers[`x-forwarded-${field}`] ?? "")
    .split(",")
    .at(-1)
    ?.trim();
}

/** Returns the client's IP address, even if it connects through a proxy on this machine. */
export const getClientAddress = (request: IncomingMessage) =>
  getForwardedValue(request, "for") || request.socket.remoteAddress;

/**
 * Whether the client connected by https, which only a proxy can handle here. Not every proxy sends the header
 * or is trusted, but browsers send the page's origin with each login and socket, and https pages can only
 * open encrypted sockets.
 */
export const isEncrypted = (request: IncomingMessage) =>
  getForwardedValue(request, "proto") === "https" || Boolean(request.headers.origin?.startsWith("https:"));

/** Returns the port of the page's address, which a proxy may handle. */
export function getRequestedPort(request: IncomingMessage) {
  const { port } = new URL(`http://${request.headers.host}`);
  return Number(port) || (isEncrypted(request) ? 443 : 80);
}

/**
 * Returns a key for an IP address. Only the first half of an IPv6 address counts, so that a person's changing
 * addresses have the same key.
 */
export function getAddressKey(address: string) {
  const plain = address.replace("::ffff:", "");
  if (!isIPv6(plain)) return plain;
  const zeros = "0:".repeat(9 - plain.split(":").length);
  return plain.replace("::", `:${zeros}`).split(":", 4).join(":");
}

/** Returns this machine's host names in its network, and the one that its operator sets in `NAME`. */
export function getOwnHostNames() {
  const full = hostname().toLowerCase();
  const [short] = full.split(".");
  return [full, short, `${short}.local`, process.env.NAME?.toLowerCase() ?? ""].filter(Boolean);
}

/** Names of networks for containers and virtual machines, which phones can't reach. */
const CONTAINER_NETWORKS = /^(docker|podman|br-|veth|virbr|vmnet|vEthernet \((WSL|Default))/;

/**
 * Returns the addresses at which players find the game. If `host` stands for all networks, like 0.0.0.0,
 * these are the machine's IPv4 addresses that other devices can reach, or 127.0.0.1 if there are none.
 */
export function getAddresses(host: string) {
  if (!["", "0.0.0.0", "::"].includes(host)) return [host];
  const reachable = Object.entries(networkInterfaces()).flatMap(([name, addresses = []]) =>
    addresses.filter(
      ({ family, internal }) => family === "IPv4" && !internal && !CONTAINER_NETWORKS.test(name),
    ),
  );
  return reachable.length > 0 ? reachable.map(({ address }) => address) : ["127.0.0.1"];
}

const parseHostName = (address: string) => (URL.canParse(address) ? new URL(address).hostname : "");

/**
 * Whether a request comes from a page of this server. Browsers let any page open a socket to any address, but
 * send the page's origin. An attacker can point a domain at this machine, but not an IP address, and has no
 * certificate for another owner's domain.
 */
export function isOwnOrigin(request: IncomingMessage) {
  const { origin, host } = request.headers;
  if (origin === undefined) return true;
  const [pageHost, requestHost] = [parseHostName(origin), parseHostName(`http://${host}`)];
  if (getOwnHostNames().includes(pageHost)) return true;
  if (LOCAL_HOST.test(pageHost) && LOCAL_HOST.test(requestHost)) return true;
  const isIpAddress = isIP(pageHost.replace(/[[\]]/g, "")) > 0;
  return pageHost !== "" && pageHost === requestHost && (isIpAddress || isEncrypted(request));
}

/**
 * Warns that `NAME` may be missing, which locks out all players who use that host name. Any client can send
 * any name, so only simple ones are logged.
 */
export function warnOfHostName({ headers: { origin = "" } }: IncomingMessage) {
  const pageHost = parseHostName(origin);
  if (isIP(pageHost) || LOCAL_HOST.test(pageHost) || !/^[a-z\d.-]{1,100}$/.test(pageHost)) return;
  warnDaily(
    "Connections from a page with an unknown host name are refused. If the name is yours, set NAME to it and restart:",
    pageHost,
  );
}

/** Warns about headers that the proxy drops. Players would only see that there is no connection. */
export function warnOfProxy({ headers }: IncomingMessage) {
  const { origin = "", host } = headers;
  const [pageHost, requestOrigin] = [parseHostName(origin), `${origin.split("//")[0]}//${host}`];
  // Compare the port, too: if the proxy drops it, players are sent to the wrong port.
  const isSame = URL.canParse(requestOrigin) && new URL(requestOrigin).origin === origin;
  const isHostLost = pageHost !== "" && !LOCAL_HOST.test(pageHost) && !isSame;
  const missingHeader = headers["sec-websocket-key"] ? "Upgrade" : isHostLost && "Host";
  if (missingHeader)
    warnDaily(
      `If players can't connect, let the web server in front of the game pass on the "${missingHeader}" header: see docs/host.md.`,
    );
}
