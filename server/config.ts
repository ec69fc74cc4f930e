import { chatSettings } from "./chat/daily_messages";
import { chatNotLimitUid } from "./chat/limits";
import { getClientAddress } from "./client_address";
import { survey } from "./game/account/surveys";
import { getTimeZone } from "./game/days";
import { createSeededRandom, pickRandomWith } from "./game/inhabitants/seeded_random";
import { money } from "./game/shop/prices";
import { tables } from "./game/tables";
import type { WebServer } from "./http";
import { sendJson } from "./json";

/** Version of the only server configuration. */
const CONFIG_VERSION = "local";

/** Version of the server configuration, by client ID and client version. */
const route = { default: { default: CONFIG_VERSION } };

/** Settings that replace those of the client while it uses this server. */
const serverConfig = {
  // Disables log lines that only the phone app can write. No client reaches this version.
  buglyLogVer: 999999,
  decorateOpen: 1,
  // Shows the shop that accepts bargain coins, because the daily specials pay them.
  hwDailyDisCount: true,
  // Hides the page for deleting an account, because there is no `logoffFormUrl`. Players ask the host instead.
  showLogoff: 0,
  // Don't ask players for a rating: without a `markUrl`, they would be sent to a store that doesn't have the
  // game.
  markHwAPP: 0,
  // Shows players only the first greeting that is due when they come back, not all of them in a row.
  popType: 1,
  // Don't announce a week without ads, because this server never shows any.
  freeADsWeekOpen: 0,
  // No notifications are sent to phones, so don't ask players for permission.
  subOpen: 0,
  showGVGSubscribe: 0,
  // The time zone is also sent with the login, but clients need it earlier, to check when notices start and
  // end.
  useTimeZone: getTimeZone(),
  chatNotLimitUid,
  survey,
  // The server uses the following settings, too.
  ...money,
  ...chatSettings,
};

const configs: Record<string, object> = { "v.route": route, [CONFIG_VERSION]: serverConfig };

/** Returns the text key of a province, the same for all players at this address. */
function pickProvince(address = "") {
  const names = Object.values(tables.ProvinceConfigData.getAll()).map(({ name }) => name);
  return pickRandomWith(createSeededRandom("home", address), names);
}

/** Serves the operators' settings and the player's location, and accepts the client's reports. */
export function serveConfig(webServer: WebServer) {
  // Clients also request settings of their own by version. There are none, so the response is empty.
  webServer.route("/api/storage5/conf/get/ver", (_request, response, { searchParams }) =>
    sendJson(response, { val: JSON.stringify(configs[searchParams.get("ver") ?? ""] ?? {}) }),
  );
  webServer.route("/api/ip", (request, response) => {
    const ip = getClientAddress(request);
    sendJson(response, { ok: 1, ip, city: "Gloopville", province: pickProvince(ip) });
  });
  for (const path of ["/api/bilog5/", "/robot/send"]) {
    webServer.route(path, (request, response) => {
      request.resume();
      sendJson(response, {});
    });
  }
}
