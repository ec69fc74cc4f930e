import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { RedDotConfig, type RedDotMap } from "./red_dot_key";
import {
  type RedDotCallback,
  RedDotNode,
  RedDotNodeType,
  type RedDotResult,
  type RedDotState,
} from "./red_dot_node";

const getEventName = (key: string) => `badge.${key}`;
const notifyFollowers: RedDotCallback = (key, state) => Notifier.trigger(getEventName(key), state);

/** All badges, as a tree: features set the states of their keys, and screens follow them. */
export class RedDotTree {
  _nodeTree: RedDotNode | undefined = undefined;
  _redNodeDic = new Map<string, RedDotNode>();

  init() {
    this._redNodeDic = new Map();
    this.createTree(RedDotConfig);
  }

  createTree({ RedDotRoot }: RedDotMap) {
    this._nodeTree = this.createNode(RedDotRoot, "RedDotRoot", undefined, true);
  }

  createNode(children: RedDotMap, key: string, parent?: RedDotNode, isRoot = false) {
    const node = new RedDotNode(key);
    if (isRoot) node.nodeType = RedDotNodeType.Root;
    else node.parentNode = parent;
    this._redNodeDic.set(key, node);
    for (const [name, subtree] of Object.entries(children))
      node.addChild(this.createNode(subtree, name, node));
    return node;
  }

  setRedDot(key: string, state: RedDotResult) {
    const node = this.getRedDotNode(key);
    if (node) node.redState = state;
  }

  getRedDot(key: string) {
    return this.getRedDotNode(key)?.redState;
  }

  getRedDotNode(key: string) {
    return this._redNodeDic.get(key);
  }

  /**
   * Sets the handler of a key, which is called right away and on every change. A key has only one handler, so
   * this replaces the previous one, even if `follow` has set it.
   */
  bindRedCallBack(key: string, callBack: RedDotCallback, instance?: object) {
    const node = this.getRedDotNode(key);
    if (!node) return;
    Object.assign(node, { callBack, instance });
    node.updateStateCallback();
  }

  /**
   * Like `bindRedCallBack`, but a key can have any number of followers. `Notifier.ignoreScope(owner)` ends
   * the calls for an owner.
   */
  follow<Owner extends object>(
    key: string,
    onState: (this: Owner, state: RedDotState) => unknown,
    owner: Owner,
  ) {
    Notifier.listen(getEventName(key), onState, owner);
    this.bindRedCallBack(key, notifyFollowers);
  }

  bindRedsCallBack(keys: readonly string[], callBack: RedDotCallback, instance?: object) {
    for (const key of keys) this.bindRedCallBack(key, callBack, instance);
  }

  removeRedCallBack(key: string) {
    const node = this.getRedDotNode(key);
    if (node) Object.assign(node, { callBack: undefined, instance: undefined });
  }

  removeRedsCallBack(keys: readonly string[]) {
    for (const key of keys) this.removeRedCallBack(key);
  }

  /** Adds keys that are only known at runtime, such as one for each run of an event. */
  addChildNode(parentKey: string, children: RedDotMap) {
    const parent = this.getRedDotNode(parentKey);
    if (!parent) return Log.e("RedDot", parentKey, "节点 不存在");
    for (const [key, subtree] of Object.entries(children))
      parent.addChild(this.createNode(subtree, key, parent));
  }
}
