import type { IncomingMessage } from "node:http";
import { isIPv4 } from "node:net";
import type { Accounts } from "./accounts";
import type { Port } from "./http";
import { answerJson, readBody } from "./json";

/** What a player paid for in the store. */
export interface Purchase {
  userId: number;
  product: string;
  extraProduct: string;
  /** The store's number of the order; stores that give none have every order taken for a new one. */
  order?: string;
}

/** Gives the player what was paid for. False when there is no such player or product. */
export type CreditPurchase = (purchase: Purchase) => boolean | Promise<boolean>;

const REFUSED = { ret: 1 };

/** Signs players in, shows them the way to the game server, and takes the store's word for what they paid. */
export function serveAccounts(port: Port, accounts: Accounts, credit: CreditPurchase = () => false) {
  port.route("/open/v6/user/LoginByUserIdPasswd", (request, response, { searchParams }) => {
    const account = accounts.login(Number(searchParams.get("userId")), searchParams.get("password") ?? "");
    if (!account) return answerJson(response, REFUSED);
    const result = { ...account, jwttoken: account.token, userName: "", purl: "", snsId: "" };
    answerJson(response, { ret: 0, result: { ...result, tcpsrv: gameServerFor(request) } });
  });

  port.route("/api/gloop/lobby/v1/get_server_info", (request, response, { searchParams }) => {
    const known = accounts.isAuthor(
      Number(searchParams.get("user_id")),
      searchParams.get("author_code") ?? "",
    );
    answerJson(response, known ? { ret: 0, game_id: 1, tcpsrv: gameServerFor(request) } : REFUSED);
  });

  port.route("/open/v6/pay/Purchase", async (request, response) => {
    const order = new URLSearchParams(await readBody(request));
    const textOf = (name: string) => order.get(name) ?? "";
    const purchase = {
      userId: Number(textOf("userId")),
      product: textOf("product"),
      extraProduct: textOf("extraProduct"),
      order: textOf("order"),
    };
    const paid = accounts.isAuthor(purchase.userId, textOf("authorCode")) && (await credit(purchase));
    answerJson(response, paid ? { ret: 0 } : REFUSED);
  });
}

/**
 * The address through which this client came. It has to be a number: the client opens names encrypted only, and
 * these services are not.
 */
function gameServerFor({ headers, socket }: IncomingMessage) {
  const [name = "", number] = headers.host?.split(":") ?? [];
  const local = socket.localAddress?.replace("::ffff:", "") ?? "";
  const ip = [name, local].find(isIPv4) ?? "127.0.0.1";
  const port = Number(number) || socket.localPort;
  return { ip, port, wsport: port };
}
