import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { ClientBase, ClientBaseData, GameClientObj } from "./client_base";
import { notifyHost } from "./client_callback";
import { ClientCommand, type CommandHandler } from "./client_command";
import { DataChange } from "./data_change";
import { type CommandGroup, type Field, messageCommands } from "./developer_messages";
import { GameClient } from "./game_client";
import { host } from "./headless_globals";
import { createRandomNick, pickRandomPortrait } from "./random_profile";

const APP_CLIENT_ID = 1;

/** Value of `_state` for an open connection. */
const CONNECTED_STATE = 2;

const GAME_ID = 130;
const VERSION = "v0.0.0";

const toInteger = (token: unknown = 1) => Math.trunc(Number(token));
const toClientId = (token: unknown) => Number(token) || APP_CLIENT_ID;

function send(clientId: number, message: MessageName, values: readonly unknown[]) {
  GameClient.sendData(clientId, ClientProtocols[message].protoId, values);
}

function parseValues(fields: readonly Field[], tokens: readonly unknown[]) {
  let next = 0;
  return fields.map((field) => {
    if (typeof field === "object") return field.always;
    const token = tokens[next++];
    if (typeof field === "function") return field(token);
    if (token === undefined) return field;
    return typeof field === "number" ? Number(token) : token;
  });
}

function logValues(name: string, clientId: number, values: readonly unknown[]) {
  console.log(`${name} =====> clientId=${clientId} args=${values.length > 0 ? values.join(",") : null}`);
}

function createHandler(name: string, group: CommandGroup): CommandHandler {
  const [message, ...fields] = group.commands[name];
  const { valuesFrom = 2, hasNoCallback, log } = group;
  return (command) => {
    const clientId = valuesFrom === 1 ? APP_CLIENT_ID : toClientId(command[1]);
    const tokens = command
      .slice(valuesFrom)
      .map((token) => (hasNoCallback && token === "" ? undefined : token));
    const values = parseValues(fields, tokens);
    if (log === "values") logValues(name, clientId, values);
    if (log === "message") console.log(message, ...command.slice(1));
    send(clientId, message, values);
  };
}

/** Creates a command that only sends the message if all of its values were typed. */
const createStrictHandler =
  (message: MessageName, count: number): CommandHandler =>
  ([, ...tokens]) => {
    if (tokens.length >= count) send(APP_CLIENT_ID, message, tokens.slice(0, count).map(Number));
  };

const createVassalHandler =
  (message: MessageName): CommandHandler =>
  ([name, clientId, playerId]) => {
    if (playerId) send(toClientId(clientId), message, [Number(playerId)]);
    else console.log(`usage: ${name} [client_id] [role_id]`);
  };

function setProfile(clientId: unknown, profile: Readonly<Record<string, unknown>>) {
  const changes = Object.entries(profile).filter(([, value]) => value !== undefined);
  send(toClientId(clientId), "SetStringProp", [Object.fromEntries(changes)]);
}

/** Commands that build their request themselves, because a `CommandGroup` can't describe it. */
const requestCommands: Readonly<Record<string, readonly [MessageName, CommandHandler]>> = {
  login: [
    "Login",
    ([, token]) => {
      const clientId = toClientId(token);
      const client = ClientBase._clients[clientId];
      if (!client) return;
      const { _account_uid, _account_name, _auth_code } = client;
      send(clientId, "Login", [_account_uid, _account_name, GAME_ID, host.appClientId, VERSION, _auth_code]);
    },
  ],
  set_string_prop: [
    "SetStringProp",
    ([, clientId, nick, image_url]) => {
      logValues("set_string_prop", toClientId(clientId), [nick, image_url].filter(Boolean));
      setProfile(clientId, { nick, image_url });
    },
  ],
  research_node_enhance: ["ResearchNodeEnhance", createStrictHandler("ResearchNodeEnhance", 2)],
  research_complete_now: ["ResearchCompleteNow", createStrictHandler("ResearchCompleteNow", 1)],
  collection_enhance: [
    "CollectionEnhance",
    () => {
      console.log("collection_enhance");
      send(APP_CLIENT_ID, "CollectionEnhance", [3, 13001]);
    },
  ],
};

/** Creates a command whose message only former test servers support. The game's own socket drops it. */
const createTestServerHandler =
  (protoId: number, ...fields: Field[]): CommandHandler =>
  ([, ...tokens]) =>
    GameClient.sendData(APP_CLIENT_ID, protoId, parseValues(fields, tokens));

/** Does nothing, for commands that testers' scripts still call. */
const doNothing: CommandHandler = () => {};

function reconnect([, token]: unknown[]) {
  const clientId = toClientId(token);
  const client = ClientBase._clients[clientId];
  if (!client) return BaseLog.e("error in reconnect no client in GameClient");
  if (client._state !== CONNECTED_STATE) BaseLog.e("error state........");
  if (!client._player) BaseLog.e("error in reconnect no player in client");
  notifyHost("onReconnect", clientId);
}

function runRobot() {
  const player = ClientBase._clients[APP_CLIENT_ID]?._player;
  if (player) ClientBase.doAIHandle?.(player);
  else BaseLog.e("Player Not Find, Break!");
}

/** Replaces the app's client with one whose player owns nothing but ten of one item. */
function replaceClient() {
  const client = new GameClientObj();
  client._client_id = APP_CLIENT_ID;
  client._player = ClientBaseData.getGamePlayer(APP_CLIENT_ID);
  ClientBase.addclient(APP_CLIENT_ID, client);
  ClientBaseData.createItem(client._player, 100, 10);
}

Object.assign(ClientCommand._console_cmds, {
  domain_conquer: createVassalHandler("DomainConquer"),
  domain_release: createVassalHandler("DomainRelease"),
  random_nick: ([, clientId]) =>
    setProfile(clientId, { nick: createRandomNick(), image_url: pickRandomPortrait() }),
  /** Sends the arguments as they are, because the server interprets them. */
  gm: ([, ...args]) => send(APP_CLIENT_ID, "ClientGM", args),
  register_handler: () => DataChange.registerFightPropAllCallBacks(),
  reconnect,
  runai: runRobot,
  test_meta: replaceClient,
  domain_query: ([, clientId, player]) =>
    console.log(`domain_query send msg ${toClientId(clientId)} ${Number(player) || 1}`),
  debug_prop: createTestServerHandler(10000, "", toInteger, toInteger, 1),
  arena_reward: createTestServerHandler(5903),
  testdelboss: createTestServerHandler(6096),
  testgvgintime: createTestServerHandler(5028),
  /** Sets the guild war that headless clients join. */
  testgvg(command) {
    if (host.GlobalDict) host.GlobalDict.TESTGVG = Number(command[1]);
    createTestServerHandler(5029, 1)(command);
  },
  re_test: doNothing,
  random: doNothing,
  test_msgpack: doNothing,
  show_prop: doNothing,
} satisfies Record<string, CommandHandler>);

ClientCommand._registrations.push(() => {
  const register = (name: string, message: MessageName, handler: CommandHandler) =>
    ClientCommand.register(name, ClientProtocols[message].protoId, handler);
  for (const [name, [message, handler]] of Object.entries(requestCommands)) register(name, message, handler);
  for (const group of messageCommands) {
    for (const [name, [message]] of Object.entries(group.commands)) {
      if (group.hasNoCallback) ClientCommand._console_cmds[name] = createHandler(name, group);
      else register(name, message, createHandler(name, group));
    }
  }
});
