import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { vi } from "vitest";
import type { Component, ComponentName } from "#engine/component";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import { tapGuard } from "#engine/tap_guard";
import { Button } from "#engine/widgets/button";
import { Toggle } from "#engine/widgets/toggle";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory, ViewFactoryClass } from "#scripts/client_core/screens/view_factory";
import type { HallBottomView } from "#scripts/hall/hall_bottom_view";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { Code } from "#server/game/request_error";
import type { OpenGame } from "../support/open_game";

const SCRIPTS = join(import.meta.dirname, "../../assets/scripts");
const WATCH_STEP_SECONDS = 0.1;
/** Seconds between two taps. Some buttons ignore a second tap for a moment. */
const PAUSE_SECONDS = 0.8;
/** Number of equal buttons in a list that are tapped until one has an effect. The first may be selected. */
const MAX_EQUAL_BUTTONS = 3;

/** A request, an opened screen, a call to the phone app, "closes", or a node that looks different. */
export type Effect = string | Node;

interface Screen {
  factory?: ViewFactoryClass;
  param?: unknown;
  /** The hall's tab that opens the page. */
  tab?: Node;
}

/** Returns the selected tab of the hall. Another tap on it closes its page. */
const getOpenTab = () =>
  engine.scene.getComponentInChildren<HallBottomView>("hall_bottom_view")?.getOpenTab();

/** Whether to ignore a node: it is invisible, shows a fight, or contains the screens above the hall. */
const isIgnored = (node: Node) =>
  !node.active ||
  node.opacity === 0 ||
  node.name === "fighting" ||
  [ViewFactory.viewRoot, GameViewFactory.viewRoot].includes(node);

/** Returns the visible buttons by path and number. Equal buttons in a list have the same path. */
export function findButtons(node: Node, path = "", buttons = new Map<string, Node>()) {
  if (isIgnored(node)) return buttons;
  if (node.getComponent(Button)?.enabled) {
    let number = 1;
    while (buttons.has(`${path}#${number}`)) number++;
    if (number <= MAX_EQUAL_BUTTONS) buttons.set(`${path}#${number}`, node);
  }
  for (const child of node.children) findButtons(child, `${path}.${child.name}`, buttons);
  return buttons;
}

/** Returns the values of a component that prefabs can set, such as its text or the path of its image. */
function describeComponent(component: Component) {
  if (component instanceof Toggle) return "";
  const { values } = component.constructor as typeof Component;
  const read = (name: string) => Reflect.get(component, name);
  return values.map((name) => (read(name) instanceof Object ? read(name).path : read(name))).join();
}

/**
 * Returns what each visible node shows. Leaves out what changes even if a button has no handler: its height
 * while it is pressed, and which tabs are checked.
 */
function look(node: Node, pictures = new Map<Node, string>()) {
  if (isIgnored(node)) return pictures;
  pictures.set(node, [Math.round(node.x), ...node.components.map(describeComponent)].join());
  const mark = node.getComponent(Toggle)?.mark;
  for (const child of node.children) if (child !== mark) look(child, pictures);
  return pictures;
}

/** Opens the hall, windows and pages by name, and watches what happens on them. */
export class Screens {
  /** The hall, the windows that the game opens without a parameter, and all screens that have opened since. */
  private readonly screens = new Map<string, Screen>([["hall", {}]]);
  private effects = new Set<Effect>();
  private refusesRequests = false;

  /** `parameters` are those of further windows, by name. */
  constructor(
    private readonly game: OpenGame,
    parameters: Record<string, unknown>,
  ) {
    for (const file of readdirSync(SCRIPTS, { recursive: true, encoding: "utf8" }).sort()) {
      if (!file.endsWith(".ts") || /^(debug|launch)/.test(file)) continue;
      const openings = readFileSync(join(SCRIPTS, file), "utf8").matchAll(/openWindow\(\s*"(\w+)"\s*\)/g);
      for (const [, name] of openings) this.screens.set(name, { factory: ViewFactory });
    }
    for (const [name, param] of Object.entries(parameters))
      this.screens.set(name, { factory: ViewFactory, param });
    this.recordOpenings();
    this.recordRequests();
  }

  /** Names of all screens. While they are visited, further ones are found. */
  get names() {
    return this.screens.keys();
  }

  private recordOpenings() {
    const { showView } = ViewFactoryClass.prototype;
    const record = (factory: ViewFactoryClass, name: string, param: unknown) => {
      const tab = factory === GameViewFactory ? getOpenTab() : undefined;
      if (!this.screens.has(name)) this.screens.set(name, { factory, param, tab });
      this.effects.add(`opens ${name}`);
    };
    vi.spyOn(ViewFactoryClass.prototype, "showView").mockImplementation(function (
      this: ViewFactoryClass,
      ...args
    ) {
      record(this, String(args[0]), args[1]);
      showView.apply(this, args);
    });
  }

  private recordRequests() {
    const sendTcp = ClientMessageHandle.sendTcp.bind(ClientMessageHandle);
    vi.spyOn(ClientMessageHandle, "sendTcp").mockImplementation((info, fields) => {
      if (!this.refusesRequests || info?.className === "HeartBeat") return sendTcp(info, fields);
      this.effects.add(`requests ${info?.className}`);
      const refusal = { Code: Code.IllegalParameter, Err_ProtoId: info?.protoId };
      if (info?.response) setImmediate(() => Notifier.trigger("ErrorMsg", refusal as never));
    });
  }

  /** Returns the screen's node if it is open. */
  getNode(name: string) {
    const { factory } = this.screens.get(name) as Screen;
    if (!factory) return engine.scene;
    const view = factory.findView(name)[0]?.getMainComp();
    return view?.isShow ? view.node : undefined;
  }

  /** Opens a screen anew, and taps the buttons that lead to a part of it, by their keys in `findButtons`. */
  async open(name: string, route: readonly string[]) {
    this.refusesRequests = false;
    await this.uncover("hall");
    const { factory, param, tab } = this.screens.get(name) as Screen;
    if (tab) this.tap(tab);
    else factory?.showView(name as ComponentName, param);
    await this.game.play(1);
    await this.uncover(name);
    for (const key of route) {
      const node = this.getNode(name);
      const button = node && findButtons(node).get(key);
      if (button) this.tap(button);
      await this.game.play(0.5);
      await this.uncover(name);
    }
    return this.getNode(name);
  }

  /** Closes what covers a screen. */
  async uncover(name: string) {
    ViewFactory.closeAllWindow([name]);
    const tab = getOpenTab();
    if (tab && tab !== this.screens.get(name)?.tab) this.tap(tab);
    // An unfinished purchase would block the next one.
    core.SDK.payingState = 0;
    await this.game.play(PAUSE_SECONDS);
  }

  /** Taps a button, and returns what happens. Refuses all requests, so that the player stays the same. */
  watchTap(name: string, button: Node) {
    this.refusesRequests = true;
    return this.watch(name, 0.5, () => this.tap(button));
  }

  /** Returns what happens on a screen within some seconds. */
  async watch(name: string, seconds: number, act = () => {}) {
    const effects = new Set<Effect>();
    this.effects = effects;
    this.game.hostCalls.length = 0;
    const node = this.getNode(name);
    const before = node && look(node);
    act();
    for (let passed = 0; before && passed < seconds; passed += WATCH_STEP_SECONDS) {
      await this.game.play(WATCH_STEP_SECONDS);
      if (this.getNode(name) !== node) return effects.add("closes");
      const now = look(node);
      for (const other of [...before.keys(), ...now.keys()])
        if (before.get(other) !== now.get(other)) effects.add(other);
    }
    for (const [method] of this.game.hostCalls) effects.add(`calls ${method}`);
    return effects;
  }

  private tap(button: Node) {
    tapGuard.forgetTap();
    this.game.tap(button);
  }
}
