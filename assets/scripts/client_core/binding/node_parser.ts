import { type Component, type ComponentKey, getComponentName, isComponentClass } from "#engine/component";
import type { Node } from "#engine/node";
import { bindTouchControl } from "#scripts/client_core/screens/touch_guard";
import { UIModuleCreate } from "#scripts/client_core/screens/ui";
import type { BoundComponent, NodeBinding, NodeConfig } from "./node_config";
import {
  bindEventHandler,
  bindRootClickEvent,
  parseClickEvents,
  parseEditEvents,
  parseToggleContainer,
} from "./node_events";
import {
  expandPath,
  getNodeByPath,
  getReference,
  nodeName2CompName,
  startsAtUnboundField,
} from "./node_path";
import { getResUrlType, initParams } from "./node_values";

/**
 * Maximum number of attempts to bind the fields of a component, far more than a screen needs. A field that is
 * still unbound after them depends on one that is never bound.
 */
const MAX_ATTEMPTS = 500;

/** Components whose children are toggles. */
const TOGGLE_PARENTS = ["common_table_layer", "tab_container"];

const getKeyName = (key: ComponentKey) => (isComponentClass(key) ? getComponentName(key) : key);

/**
 * What follows an attempt to bind a field. "later": retry, because it depends on a field that isn't bound
 * yet. "end": skip the remaining fields.
 */
type Outcome = "later" | "end" | undefined;

/** Fills a component's fields with the nodes specified in its class, and connects buttons to its methods. */
class NodeParserClass extends UIModuleCreate("NodeParser") {
  getNodeByPath = getNodeByPath;
  getReference = getReference;
  nodeName2CompName = nodeName2CompName;
  bindEventHandler = bindEventHandler;
  parseClickEvents = parseClickEvents;
  parseEditEvents = parseEditEvents;
  bindRootClickEvent = bindRootClickEvent;
  parseToggleContainer = parseToggleContainer;
  bindTouchControl = bindTouchControl;
  initParams = initParams;
  getResUrlType = getResUrlType;

  parse(target: Component, config?: NodeConfig) {
    if (!config) return;
    const component = target as BoundComponent;
    const { clickEvents, editEvents, params = {}, ...bindings } = config;
    this.bindFields(component, bindings, params.ignoreRedefine ?? []);
    parseClickEvents(component, clickEvents);
    parseEditEvents(component, editEvents);
    bindRootClickEvent(component);
    const { ignoreRedefine: _, ...values } = params;
    initParams(component, values);
  }

  /** Adds a component unless the node already has it. `params` are only applied to a new one. */
  addComponentToNode(
    component: BoundComponent,
    node: Node,
    key: ComponentKey,
    params?: Record<string, unknown>,
  ) {
    if (node.getComponent(key)) {
      this.logW("节点已存在comp：", getKeyName(key), component.className);
      return;
    }
    try {
      const added = node.addComponent(key) as Component & { _initParams?(params: object): void };
      if (params) added._initParams?.(params);
    } catch (error) {
      this.logW("addComponentToNode fail:", getKeyName(key), error);
    }
  }

  private bindFields(
    component: BoundComponent,
    bindings: Record<string, unknown>,
    redefinableFields: string[],
  ) {
    const queue = Object.keys(bindings);
    for (let attempt = 0; queue.length > 0; attempt++) {
      if (attempt >= MAX_ATTEMPTS) {
        this.logE("parse： key太多了 or 依赖路径配置错误", component.className, queue);
        return;
      }
      const field = queue.shift() as string;
      const given = bindings[field] as string | NodeBinding;
      const binding = typeof given === "string" ? { path: given } : given;
      const outcome = binding.list
        ? this.bindList(component, field, binding)
        : this.bindField(component, field, binding, redefinableFields.includes(field));
      if (outcome === "later") queue.push(field);
      if (outcome === "end") return;
    }
  }

  private bindField(
    component: BoundComponent,
    field: string,
    binding: NodeBinding,
    mayHaveValue: boolean,
  ): Outcome {
    const { path, type, optional, params } = binding;
    const comp = [binding.comp].flat()[0];
    if (path === undefined) {
      this.logE("parseNode 节点配置出错 ：", field, component.className);
      return undefined;
    }
    if (startsAtUnboundField(component, path)) return "later";
    const node = getNodeByPath(component, path.split("."), optional);
    if (!node) return undefined;
    if (component[field] && !mayHaveValue) this.logE("parseNode 重复定义节点 ：", field, component.className);
    bindEventHandler(node, binding, field, component);
    if (comp) this.addComponentToNode(component, node, comp, [params].flat()[0]);
    if (hasToggles(node, type, comp)) parseToggleContainer(node);
    const reference = initialize(getReference(node, binding));
    if (reference) {
      // Set the owner's class name, because lists choose the animation of their cells by it.
      component[field] = Object.assign(reference, { ownerClassName: component.className });
      return undefined;
    }
    if (optional) return undefined;
    this.logE("parseNode 节点组件解析出错 ：", field, component.className);
    return "end";
  }

  private bindList(component: BoundComponent, field: string, binding: NodeBinding): Outcome {
    const { list = [], optional, comp, params } = binding;
    const paths = typeof list === "string" ? expandPath(list) : list;
    if (paths.some((path) => path !== null && startsAtUnboundField(component, path))) return "later";
    if (component[field]) this.logE("parseList, 重复定义属性 :", field, component.className);
    const found: unknown[] = [];
    component[field] = found;
    for (const [index, path] of paths.entries()) {
      const node = path === null ? undefined : getNodeByPath(component, path.split("."), optional);
      const componentKey = Array.isArray(comp) ? comp[index] : comp;
      if (node && componentKey) {
        this.addComponentToNode(
          component,
          node,
          componentKey,
          Array.isArray(params) ? params[index] : params,
        );
      }
      const reference = node && initialize(getReference(node, binding));
      if (!reference && !optional && path !== null) {
        this.logE("parseNode 节点组件解析出错 ：", field, component.className);
        break;
      }
      found.push(path === null ? null : reference);
    }
    return undefined;
  }
}

/** Initializes a bound component, so that it can be used immediately even if it loads after its owner. */
function initialize<Reference>(reference: Reference) {
  (reference as { initParse?(): void } | undefined)?.initParse?.();
  return reference;
}

function hasToggles(node: Node, ...keys: (NodeBinding["type"] | undefined)[]) {
  return (
    node.name.endsWith(":togc") ||
    keys.some((key) => key && TOGGLE_PARENTS.includes(getKeyName(key as ComponentKey)))
  );
}

export const NodeParser = NodeParserClass.initInstance(NodeParserClass);

declare module "#scripts/client_core/screens/ui" {
  interface UIServices {
    NodeParser: NodeParserClass;
  }
}
