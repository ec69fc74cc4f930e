import type { Port } from "./http";
import { answerJson } from "./json";

/** The version of the only server configuration there is. */
const VERSION = "local";

/** Which server configuration a client gets, by client id and by client version. */
const route = { default: { default: VERSION } };

/** Settings that differ from the edition's while these services answer. */
const serverConfig = {
  // Both need an app that can do it; the one that a browser has for its phone cannot.
  showAIHelpVer: 999999,
  buglyLogVer: 999999,
  decorateOpen: 1,
};

const configs: Record<string, object> = { "v.route": route, [VERSION]: serverConfig };

/** The operators' settings, the player's place in the world, and ears for what the client reports. */
export function serveConfig(port: Port) {
  // A client's own configuration is asked for by its version, and there is none.
  port.route("/api/storage5/conf/get/ver", (_request, response, { searchParams }) =>
    answerJson(response, { val: JSON.stringify(configs[searchParams.get("ver") ?? ""] ?? {}) }),
  );
  port.route("/api/ip", (request, response) =>
    answerJson(response, { ip: request.socket.remoteAddress, city: "Gloopville" }),
  );
  for (const path of ["/api/bilog5/", "/robot/send"]) {
    port.route(path, (request, response) => {
      request.resume();
      answerJson(response, {});
    });
  }
}
