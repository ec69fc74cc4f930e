import { afterAll, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { host, hostEvents } from "#engine/host";
import { tabStorage } from "#engine/storage";
import { PageReloader } from "#phone_app/page_reloader";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { Launcher } from "#scripts/launch/launcher";
import { LoginManager } from "#scripts/launch/login_manager";
import type { PersistentDialog } from "#scripts/launch/persistent_dialog";
import { stopServerNotices } from "#scripts/launch/stop_server_notices";
import { readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { writeResponse } from "#server/write_response";
import { clock as stepClock } from "../client_core/scripted_connections";
import { messageBoxes, notices, pass, shareModule, signIn, signOut, sockets } from "./game_server";

const HISTORY_COUNT = 1000;
const PLAYER = 4_300_000_001;

/**
 * State of the random number generator. Each history (a random sequence of events) has its own seed, so that
 * a failed one can be repeated alone.
 */
let randomState = 0;
function getRandom() {
  randomState = (48_271 * randomState) % 0x7fffffff;
  return randomState / 0x7fffffff;
}
const pickRandom = <Thing>(things: readonly Thing[]) => things[Math.floor(getRandom() * things.length)];

/** States of the network: "dead" drops all data silently, "cut" fails immediately. */
const NETWORK_STATES = ["fine", "fine", "dead", "cut"] as const;
/** `Code` of the response to a login, by the server's state. Undefined if there is no response. */
const SERVER_CODES = {
  well: 0,
  full: 16,
  "in maintenance": 7,
  refuses: 3,
  "hangs up": undefined,
  deaf: undefined,
};

const fine = {
  line: "fine" as (typeof NETWORK_STATES)[number],
  server: "well" as keyof typeof SERVER_CODES,
  delay: 0.2,
};
/**
 * State of the network, the server and the player. `delay` is in seconds. With `isOnMainLine`, the client
 * receives a response each second.
 */
const world = { ...fine, isOnMainLine: false, restarts: false };

/** A connection between a socket of the client and the simulated server. */
interface Link {
  ageSeconds: number;
  isOpen: boolean;
  /** Whether the connection is dead: no more data arrives, even if the network is back. */
  isLost: boolean;
  responses: { due: number; bytes: Uint8Array }[];
}
type Socket = (typeof sockets)[number];
const links = new Map<Socket, Link>();

/** Seconds after which a browser gives up on a connection. */
const TIMEOUT_SECONDS = 120;

function closeSocket(socket: Socket, endMethod: "end" | "fail" = "end") {
  links.delete(socket);
  socket[endMethod]();
}

function updateConnection(socket: Socket, link: Link) {
  link.ageSeconds += 0.1;
  if (socket.isClosed) return closeSocket(socket);
  if (world.line === "cut") return closeSocket(socket, link.isOpen ? "end" : "fail");
  if (world.line === "dead") link.isLost ||= !link.isOpen || getRandom() < 0.05;
  if (link.isLost && link.ageSeconds > TIMEOUT_SECONDS) return closeSocket(socket, "fail");
  if (link.isLost || world.line === "dead") return;
  if (link.isOpen) serve(socket, link);
  else if (link.ageSeconds >= world.delay) {
    link.isOpen = true;
    socket.open();
    if (world.server === "hangs up") closeSocket(socket);
  }
}

function serve(socket: Socket, { ageSeconds, responses }: Link) {
  const respond = (name: "Login" | "HeartBeat" | "DomainCheckPh", fields = {}) =>
    responses.push({ due: ageSeconds + world.delay, bytes: writeResponse(name, fields, PLAYER) });
  const requests = socket.sentMessages.splice(0).flatMap((bytes) => splitFrames(bytes as Uint8Array).frames);
  for (const name of requests.map((frame) => readRequest(frame)?.info.className)) {
    const Code = SERVER_CODES[world.server];
    if (name === "HeartBeat") respond(name, { ServerTs: clock.now() });
    else if (name === "Login" && Code !== undefined)
      respond(name, { Code, Seconds: 5, ServerTs: clock.now() });
  }
  if (world.isOnMainLine && core.UserInfo.gameEnter && Math.round(ageSeconds * 10) % 10 === 0)
    respond("DomainCheckPh");
  while (responses[0]?.due <= ageSeconds && !socket.isClosed)
    socket.receive((responses.shift() as Link["responses"][0]).bytes);
}

const { question } = LoginManager as unknown as { question: PersistentDialog };
/** Seconds until the account service responds to each pending request. */
let accountDelays: number[] = [];

function play(seconds: number, isFrozen = false) {
  for (let ticks = Math.round(seconds * 10); ticks > 0; ticks--) {
    for (const socket of sockets.splice(0))
      links.set(socket, { ageSeconds: 0, isOpen: false, isLost: false, responses: [] });
    for (const [socket, wire] of links) updateConnection(socket, wire);
    accountDelays = accountDelays.map((secondsLeft) => secondsLeft - 0.1);
    if (accountDelays[0] <= 0) {
      accountDelays.shift();
      core.SDK.onLoginResult(world.line === "fine" ? { userId: 77 } : {});
    }
    if (isFrozen) stepClock.advance(100);
    else pass(0.1);
    if (world.restarts) startPage();
  }
}

/** Resets everything that doesn't survive a reload of the page. */
function leavePage() {
  world.restarts = false;
  for (const _ of accountDelays.splice(0)) core.SDK.onLoginResult({});
  LoginManager.logoutGame();
  question.withdraw();
  LoginManager.modalShown = false;
  Launcher.isServerDown = false;
  core.UserInfo.gameEnter = undefined;
  for (const list of [messageBoxes, notices]) list.length = 0;
}

function startPage() {
  leavePage();
  core.UserInfo.parseLoginData({ userId: 77 });
  LoginManager.loginSuccess();
  LoginManager.contentTCP();
}

function answerQuestion() {
  const [notice] = notices.splice(0);
  const box = notice ? undefined : messageBoxes.splice(0).at(-1);
  notice?.callback?.();
  box?.callback?.(getRandom() < 0.8 ? { confirm: true } : { cancel: true });
}

const events = {
  line: () => Object.assign(world, { line: pickRandom(NETWORK_STATES) }),
  server: () => Object.assign(world, { server: pickRandom(Object.keys(SERVER_CODES)) }),
  slow: () => Object.assign(world, { delay: pickRandom([0.2, 1, 3, 6]) }),
  answer: answerQuestion,
  "other account": startPage,
  drop() {
    for (const socket of links.keys()) closeSocket(socket);
  },
  sleep() {
    hostEvents.emit("hide");
    shareModule.startTime = clock.now();
    play(getRandom() * pickRandom([5, 40, 200]), getRandom() < 0.7);
    hostEvents.emit("show");
  },
  "hall opens"() {
    messageBoxes.length = 0;
    Notifier.trigger(FrameEvent.VIEW_SCENE_CHANGE);
  },
  "logged out"() {
    const bytes = writeResponse("TickOut", { Reason: pickRandom([1, 55, 103]) }, PLAYER);
    for (const [socket, { isOpen }] of links) if (isOpen) socket.receive(bytes);
  },
};

function startGame() {
  signIn();
  const restart = () => void Object.assign(world, { restarts: true });
  for (const method of ["restartMiniProgram", "restartOrExitMiniProgram", "exitGameProgram"] as const)
    vi.spyOn(core.Device, method).mockImplementation(restart);
  vi.spyOn(host, "call").mockImplementation((_type, method) => {
    if (method === "loginByToken") accountDelays.push(world.line === "dead" ? 30 : world.delay);
  });
  vi.spyOn(ViewFactory, "closeWindow").mockImplementation((name) => {
    if (name === "msg_box_window") messageBoxes.length = 0;
  });
  vi.spyOn(stopServerNotices, "withdraw").mockImplementation(() => void notices.splice(0));
  Object.assign(world, fine, { isOnMainLine: getRandom() < 0.5 });
  LoginManager.contentTCP();
  play(pickRandom([0, 0.3, 2]));
}

/** Returns whether the player gets back into the game within a minute, and stays there. */
function getsBackIntoGame(eachSecond = () => {}) {
  let onlineSeconds = 0;
  for (let second = 0; second < 60 && onlineSeconds < 20; second++) {
    eachSecond();
    play(1);
    onlineSeconds = LoginManager.isContentServer ? onlineSeconds + 1 : 0;
  }
  return onlineSeconds > 0;
}

it("whatever network and server do, the player gets back into the game, or is told what to do", () => {
  Notifier.listen(FrameEvent.FRAME_ON_SHOW, () => Launcher.connect(), world);
  const failures: string[] = [];
  for (let history = 1; history <= HISTORY_COUNT; history++) {
    randomState = history * 7_919_000;
    startGame();
    const story: string[] = [];
    for (let steps = 2 + getRandom() * 6; steps > 0; steps--) {
      const event = pickRandom(Object.keys(events) as (keyof typeof events)[]);
      events[event]();
      const seconds = getRandom() * pickRandom([1, 5, 30]);
      story.push(`${event} (${world.line}, ${world.server}) ${seconds.toFixed(1)} s`);
      play(seconds);
    }
    Object.assign(world, fine);
    const isTold = getsBackIntoGame() || messageBoxes.length + notices.length > 0;
    if (!isTold || !getsBackIntoGame(() => getRandom() < 0.3 && answerQuestion()))
      failures.push(`${history}: ${story.join(", ")}`);
    leavePage();
    links.clear();
    signOut();
  }
  expect(failures).toEqual([]);
});
afterAll(() => Notifier.ignoreScope(world));

it("a script that was lost in network failures is loaded eventually", async () => {
  let isCut = false;
  vi.stubGlobal("location", { href: "http://game/" });
  vi.stubGlobal("document", { querySelector: () => ({ getAttribute: () => "index.js" }) });
  vi.stubGlobal("fetch", async () => (isCut ? Promise.reject(new TypeError()) : new Response("index.js")));
  for (let history = 1; history <= 100; history++) {
    randomState = history * 7_919_000;
    tabStorage.remove("lost_scripts");
    /** Browsers remember a failed script until the page is closed. */
    let page = { isScriptLost: false, loaded: 0 };
    const start = () => {
      page = { isScriptLost: false, loaded: 0 };
      scripts = new PageReloader(start);
    };
    let scripts = new PageReloader(start);
    // Some failures are so short that they only affect the script.
    const cuts = [0, 35, 70].map((from) => ({
      from: from + getRandom() * 10,
      seconds: pickRandom([0, 1, 5, 15]),
    }));
    let second = 0;
    for (; second < 400 && page.loaded < 30; second++) {
      const cut = cuts.find(({ from, seconds }) => second >= from && second <= from + seconds + 1);
      isCut = Boolean(cut?.seconds);
      page.isScriptLost ||= cut !== undefined;
      if (page.isScriptLost) await scripts.onScriptFailed("hall.js");
      else page.loaded++;
      stepClock.advance(1000);
    }
    expect(second, `history ${history}`).toBeLessThan(400);
  }
  vi.unstubAllGlobals();
});
