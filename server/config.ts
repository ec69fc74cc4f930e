import { machineOf } from "./callers";
import { dailyCount } from "./chat/daily_messages";
import { chatNotLimitUid } from "./chat/limits";
import { survey } from "./game/account/surveys";
import { timeZone } from "./game/days";
import { diceOf, pickWith } from "./game/inhabitants/dice";
import { money } from "./game/shop/prices";
import { tables } from "./game/tables";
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
  // The daily specials bring bargain coins, and their page leads to the shop that takes them.
  hwDailyDisCount: true,
  // Needs `logoffFormUrl`, the page on which players have their account deleted. Until then they ask the support team.
  showLogoff: 0,
  // Whoever likes the game would be led to a store that does not have it: there is no `markUrl`.
  markHwAPP: 0,
  // Nobody sends notices to phones, so nobody is asked whether he wants some.
  subOpen: 0,
  showGVGSubscribe: 0,
  // Notices for a time are read before the login tells the zone.
  useTimeZone: timeZone(),
  chatNotLimitUid,
  survey,
  // The services go by these, too.
  ...money,
  ...dailyCount,
};

const configs: Record<string, object> = { "v.route": route, [VERSION]: serverConfig };

/** Who plays from the same place is at home in the same land, for which the text's key stands. */
function homeAt(address = "") {
  const names = Object.values(tables.ProvinceConfigData.getAll()).map(({ name }) => name);
  return pickWith(diceOf("home", address), names);
}

/** The operators' settings, the player's place in the world, and ears for what the client reports. */
export function serveConfig(port: Port) {
  // A client's own configuration is asked for by its version, and there is none.
  port.route("/api/storage5/conf/get/ver", (_request, response, { searchParams }) =>
    answerJson(response, { val: JSON.stringify(configs[searchParams.get("ver") ?? ""] ?? {}) }),
  );
  port.route("/api/ip", (request, response) => {
    const ip = machineOf(request);
    answerJson(response, { ok: 1, ip, city: "Gloopville", province: homeAt(ip) });
  });
  for (const path of ["/api/bilog5/", "/robot/send"]) {
    port.route(path, (request, response) => {
      request.resume();
      answerJson(response, {});
    });
  }
}
