import {
  type Component,
  type ComponentKey,
  type ComponentName,
  findComponentClass,
  getComponentName,
} from "#engine/component";
import { game } from "#engine/game";
import { contains, type Point } from "#engine/geometry";
import { Node, NodeEvent } from "#engine/node";
import { copyNode, instantiate, type Prefab } from "#engine/prefab";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { Canvas } from "#engine/widgets/canvas";
import type { InputBlocker } from "#engine/widgets/input_blocker";
import { AssetKeeper } from "#scripts/client_core/assets/asset_keeper";
import { screenScripts } from "#scripts/client_core/modules/chunks";
import { Log } from "#scripts/client_core/reports/log";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import type { ScreenClass } from "./ui_type";

/** A touch that moves by more than this many units in one step is a drag, not a click. */
const MAX_CLICK_MOVE = 5;

const countedNodes = new WeakSet<Node>();

/** Binds a screen component before its node is shown, so that it can be set up. */
function initialize(component: Component) {
  (component as { initParse?(): void }).initParse?.();
}

function createScreenNode(name: string) {
  const node = new Node(name);
  node.setSize(game.visibleSize.width, game.visibleSize.height);
  return node;
}

/** Finds, creates and shows nodes. */
export class UINodesAbility {
  /** Returns the class and the name of a component, given either of them. */
  toNameClass(key: ComponentKey): { viewClass: ScreenClass | undefined; comName: ComponentName } {
    return typeof key === "string"
      ? { viewClass: findComponentClass(key), comName: key }
      : { viewClass: key, comName: getComponentName(key) };
  }

  /** Whether this build contains a screen. Returns true for any name while scripts are still loading. */
  hasScreen(name: string) {
    return findComponentClass(name) !== undefined || screenScripts.isLoading;
  }

  /** Returns the canvas of the running scene. */
  getCanvas(): Node | undefined;
  getCanvas(asComponent: true): Canvas | undefined;
  getCanvas(asComponent = false) {
    const { scene } = game;
    const path = CoreConfig.UI.Scene.CanvasPath;
    const node = scene.name === path || scene.getComponent(Canvas) ? scene : this.getNodeByPath(path, scene);
    return asComponent ? node?.getComponent(Canvas) : node;
  }

  /** Returns the node at a path of names joined by ".". With `create`, missing nodes are added. */
  getNodeByPath(path: string, start: Node | undefined, create = false): Node | undefined {
    let node = start;
    for (const name of path.split(".")) {
      if (!name) continue;
      if (!node) {
        Log.w("getNodeByPath fail:", path, name);
        return undefined;
      }
      node = node.getChildByName(name) ?? (create ? node.addChild(new Node(name)) : undefined);
    }
    return node;
  }

  /** Adds a component to a new node that fills the screen. */
  createNodeComp<T extends Component>(name: ComponentName): T {
    return createScreenNode(name).addComponent<T>(name);
  }

  /** Creates a blocker for all touches on what is below its node. */
  createSceneBlockComp(): InputBlocker {
    return createScreenNode("BlockInputEvents").addComponent<InputBlocker>("InputBlocker");
  }

  /** Creates a node from a prefab or another node, with its components already bound. */
  instantiate(source: Prefab | Node, componentName?: ComponentName): Node {
    const isCopy = source instanceof Node;
    const node = isCopy ? copyNode(source) : instantiate(source);
    for (const component of [...node.components]) initialize(component);
    if (componentName) this.addScriptComponent(node, componentName);
    const prefab = isCopy ? source.getComponent(AssetKeeper)?.source : source;
    if (prefab) AssetKeeper.getOrAdd(node).source = prefab;
    return node;
  }

  /** Returns the node's component of this kind, and adds it if needed. */
  addScriptComponent<T extends Component>(node: Node, key: ComponentKey<T>): T {
    const existing = node.getComponent(key);
    if (existing) return existing;
    const added = node.addComponent(key);
    initialize(added);
    return added;
  }

  nodeContainsPos(node: Node, position: Point) {
    return contains(node.box, position.x, position.y);
  }

  /**
   * Calls back after more than `count` touches of a node, then starts to count again. Only the first call per
   * node has an effect.
   */
  counterTouch(node: Node, count: number, callback: () => void) {
    if (countedNodes.has(node)) return;
    countedNodes.add(node);
    let touched = 0;
    node.on(NodeEvent.touchEnd, () => {
      if (++touched <= count) return;
      touched = 0;
      callback();
    });
  }

  /** Lets the player drag `movedNode` by a button. `onClick` is only called for taps. */
  assistiveTouch(buttonNode: Node, onClick: (event: TouchEvent) => void, movedNode = buttonNode) {
    const button = buttonNode.getComponent(Button);
    if (button) button.interactable = true;
    let wasDragged = false;
    buttonNode.on(NodeEvent.touchStart, () => {
      wasDragged = false;
    });
    buttonNode.on(NodeEvent.touchMove, ({ touch }: TouchEvent) => {
      const { x, y } = movedNode.worldPosition;
      movedNode.worldPosition = { x: x + touch.deltaX, y: y + touch.deltaY };
      wasDragged ||= touch.deltaX ** 2 + touch.deltaY ** 2 > MAX_CLICK_MOVE ** 2;
    });
    buttonNode.on(NodeEvent.touchEnd, (event: TouchEvent) => {
      if (!wasDragged) onClick(event);
    });
  }

  /** Returns the size of the part of the screen that isn't visible, which is always 0. */
  getUnuseSize() {
    const screen = this.getScreenSize();
    const size = {
      width: screen.width - game.visibleSize.width,
      height: screen.height - game.visibleSize.height,
    };
    Log.d("getUnuseSize ---", size.width, "--", size.height);
    return size;
  }

  /** Returns the size of the whole screen in design units. All of it is visible. */
  getScreenSize() {
    return { width: game.visibleSize.width, height: game.visibleSize.height };
  }

  /** Returns the running scene's name in a list if the scene contains the node, otherwise an empty list. */
  getNodePathFromScene(node: Node) {
    return node === game.scene || game.scene.isAncestorOf(node) ? [game.scene.name] : [];
  }

  /** Returns a component of `holder`, and keeps it there under `key` for the next call. */
  getKeepComp<T extends Component>(
    holder: Node,
    key: string,
    type: ComponentKey<T>,
    add = false,
    lookUp = true,
  ) {
    const fields = holder as unknown as Record<string, T | undefined>;
    if (fields[key]?.isValid) return fields[key];
    const found = lookUp ? holder.getComponent(type) : undefined;
    fields[key] = found ?? (add ? holder.addComponent(type) : undefined);
    return fields[key];
  }

  getNodeOpacity(node: Node) {
    return node.opacity;
  }

  /** Shows or hides a node. With `usesOpacity`, it needn't be activated again, which is expensive. */
  setNodeVisible(node: Node, isVisible: boolean, usesOpacity = true) {
    if (!usesOpacity) {
      node.active = isVisible;
      return;
    }
    if (isVisible) node.active = true;
    this.setNodeOpacity(node, isVisible, false);
  }

  /** Shows or hides a node by its opacity. With `scale`, a hidden node takes no touches either. */
  setNodeOpacity(node: Node, visible: boolean, scale = true) {
    node.opacity = visible ? 255 : 0;
    if (scale) node.scale = visible ? 1 : 0;
  }
}
