import type { Node } from "#engine/node";
import { NodeEvent } from "#engine/node";
import { Button, type ClickHandler } from "#engine/widgets/button";
import { EditBox } from "#engine/widgets/edit_box";
import { Toggle } from "#engine/widgets/toggle";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { Log } from "#scripts/client_core/reports/log";
import { bindTouchControl } from "#scripts/client_core/screens/touch_guard";
import type { BoundComponent, ClickRecord, EditRecord, HandlerBinding, NodeBinding } from "./node_config";
import { getNodeByPath } from "./node_path";

const TAG = "NodeParser";

/**
 * Name of a handler that a button can have in addition to its own. Any other second handler is logged as an
 * error.
 */
const FRAMEWORK_HANDLER = "_onNodeClicked";

type HandlerCall = Pick<ClickRecord, "handler" | "customEventData">;

const capitalize = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

/** Adds the component's method to a list of handlers. Returns false if it is already there. */
function addHandler(
  handlers: ClickHandler[],
  component: BoundComponent,
  { handler, customEventData }: HandlerCall,
  path: string,
  listName: string,
) {
  const entry: ClickHandler = {
    target: component.node,
    component: component.className ?? component.constructor.name,
    handler,
    customEventData,
  };
  const isBound = handlers.some(
    (other) =>
      other.target === entry.target &&
      other.component === entry.component &&
      other.handler === handler &&
      other.customEventData === customEventData,
  );
  if (!isBound) handlers.push(entry);
  if (handlers.filter((other) => other.handler !== FRAMEWORK_HANDLER).length > 1) {
    ConsoleTool.printError(`${listName} 点击事件未删除？`, path);
  }
  return !isBound;
}

function guardTaps(node: Node, { customEventData }: HandlerCall) {
  bindTouchControl(node, (customEventData as { clickDelay?: number } | undefined)?.clickDelay);
}

/** Connects the button or toggle of a bound field to its method. */
export function bindEventHandler(node: Node, binding: NodeBinding, field: string, component: BoundComponent) {
  const path = binding.path ?? "";
  const bind = (
    setting: HandlerBinding | boolean,
    handlers: ClickHandler[],
    prefix: string,
    listName: string,
  ) => {
    const options = typeof setting === "object" ? setting : {};
    const call = { ...options, handler: options.handler || prefix + capitalize(field) };
    if (typeof component[call.handler] !== "function") {
      Log.e(TAG, "parseNode 点击事件配置出错 未找到handler：", path, call.handler);
    }
    if (addHandler(handlers, component, call, path, listName)) guardTaps(node, call);
  };
  const button = binding.click && node.getComponent(Button);
  if (binding.click && button) bind(binding.click, button.clickEvents, "onClick", "clickEvents1");
  const toggle = binding.check && node.getComponent(Toggle);
  if (binding.check && toggle) bind(binding.check, toggle.checkEvents, "onCheck", "checkEvents1");
}

/** Connects buttons and toggles to the component's methods. */
export function parseClickEvents(component: BoundComponent, records: ClickRecord[] = []) {
  for (const record of records) {
    const node = getNodeByPath(component, record.node.split("."), record.optional);
    if (!node) continue;
    const listName = record.check ? "checkEvents" : "clickEvents";
    const handlers = record.check
      ? node.getComponent(Toggle)?.checkEvents
      : node.getComponent(Button)?.clickEvents;
    if (!handlers) Log.e(TAG, `${listName}: no button or toggle at`, record.node, component.className);
    else if (addHandler(handlers, component, record, record.node, listName)) guardTaps(node, record);
  }
}

/** Connects edit boxes to the component's methods. */
export function parseEditEvents(component: BoundComponent, records: EditRecord[] = []) {
  for (const record of records) {
    const node = getNodeByPath(component, record.node.split("."), record.optional);
    if (!node) continue;
    const handlers = node.getComponent(EditBox)?.[record.key];
    if (!handlers) Log.e(TAG, "editEvents: no edit box at", record.node, component.className);
    else addHandler(handlers, component, record, record.node, "editEvents");
  }
}

/** Calls `onClickRootNode`, if the component has it, when the button on its own node is tapped. */
export function bindRootClickEvent(component: BoundComponent) {
  const { onClickRootNode, node } = component;
  if (typeof onClickRootNode === "function" && node.getComponent(Button)) {
    node.on(NodeEvent.touchEnd, onClickRootNode as () => void, component);
  }
}

/** Protects all toggles of a container from quick repeated taps. */
export function parseToggleContainer(node: Node) {
  for (const child of node.children) if (child.getComponent(Toggle)) bindTouchControl(child);
}
