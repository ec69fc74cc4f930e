import { reportBattleError } from "#scripts/battle/field/report_battle_error";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { handleDirtys } from "#scripts/entity/watchers";
import { ClientBase, CommonBase, type GameClientObj } from "./client_base";
import { notifyHost } from "./client_callback";
import { ClientCommand } from "./client_command";
import { ClientSockets } from "./client_sockets";

const clock = {
  isPaused: false,
  /** Total time for which fights were paused, in milliseconds. */
  pausedMs: 0,
  frameMs: 1000 / 60,
  sinceLastTick: 0,
};

/** Runs all fights with one clock, and executes commands. */
export const GameClient = {
  ...ClientSockets,

  /** Advances the fights by at most one tick per call. Excess time is dropped. */
  updateScript(now: number, elapsedMs: number) {
    if (clock.isPaused) clock.pausedMs += elapsedMs;
    else {
      clock.sinceLastTick += elapsedMs;
      if (clock.sinceLastTick > clock.frameMs) {
        clock.sinceLastTick = 0;
        tick(now - clock.pausedMs);
      }
    }
    // Report changes in the player's record even while fights are paused, because other features wait for
    // them.
    for (const client of Object.values(ClientBase._clients)) handleDirtys(client._player);
  },

  setPauseFight(paused: boolean) {
    clock.isPaused = paused;
  },

  getFightState() {
    return clock.isPaused;
  },

  setFightFrameTime(milliseconds: number) {
    clock.frameMs = milliseconds;
  },

  initScript(initRegister: () => void) {
    GameEventManager.initEventManager();
    initRegister();
  },

  startScript() {
    notifyHost("onStart");
  },

  closeScript() {
    notifyHost("onClose");
  },

  /** Runs a command by its name, ignoring case. */
  doConsoleCommand(command: readonly unknown[]): unknown {
    const name = String(command[0]).toLowerCase();
    if (name === "help") return GameClient.showCommands();
    if (name === "clients") return GameClient.showClients();
    const handler = ClientCommand._console_cmds_lowercase[name];
    if (handler) return handler([...command]);
    console.log(`cmd not support: [${command[0]}]`);
    return undefined;
  },

  getRandomPlayerUID() {
    const clients = Object.values(ClientBase._clients);
    return clients[Math.floor(Math.random() * clients.length)]?._player_uid;
  },

  showCommands() {
    const names = Object.keys(ClientCommand._console_cmds);
    const text = names.map((name, i) => name.padEnd(30) + (i % 5 === 4 ? "\n" : "")).join("");
    console.log(`\n>>>COMMANDS:\n${text}\n`);
  },

  showClients() {
    const clients = Object.values(ClientBase._clients);
    const formatClient = (client: GameClientObj, i: number) =>
      `${i}-${client._client_id}-${client._player_uid}${i % 10 === 9 ? "\n" : " "}`;
    console.log("Clients:", clients.length);
    console.log(clients.length > 0 ? `index-clientID-roleID\n${clients.map(formatClient).join("")}` : "");
  },
};

/** Runs one tick. Catches errors, so that a failing listener can't stop the clock. */
function tick(now: number) {
  const events = ClientBase._global_event_manager;
  events._time_now = now;
  ClientBase._time_now = now;
  CommonBase._time_now = now;
  try {
    events.raiseExpireEvent(now);
    events.handleEvents();
  } catch (error) {
    reportBattleError(error);
  }
}
