import { Component, type ComponentKey } from "#engine/component";
import { Node } from "#engine/node";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { Log } from "#scripts/client_core/reports/log";
import type { BoundComponent, NodeBinding } from "./node_config";
import { ComponentNameMap } from "./node_parser_comp_map";

const TAG = "NodeParser";

const isFromField = (names: string[]) => names[0] === "this" && names.length > 1;

/** Whether a path starts at a field that is not bound yet. */
export function startsAtUnboundField(component: BoundComponent, path: string) {
  const names = path.split(".");
  return isFromField(names) && !component[names[1]];
}

/**
 * Follows child names from the component's node, or from the node of one of its fields. "" alone is the
 * component's own node.
 */
export function getNodeByPath(component: BoundComponent, names: string[], isOptional = false) {
  if (names.length === 1 && names[0] === "") return component.node;
  const startsAtField = isFromField(names);
  const start = startsAtField ? component[names[1]] : component.node;
  let node = (start instanceof Component ? start.node : start) as Node | undefined;
  for (let step = startsAtField ? 2 : 0; step < names.length && node; step++) {
    const name = names[step];
    const parent: Node = node;
    node = parent.getChildByName(name);
    if (DEBUG_MODEL && node) warnOfDuplicateName(parent, names, step);
    if (!node && !isOptional) {
      Log.e(TAG, "parseNode 节点路径解析出错 ：", names.slice(0, step + 1).join("."), component.className);
    }
  }
  return node;
}

function warnOfDuplicateName(parent: Node, names: string[], step: number) {
  if (parent.children.filter((child) => child.name === names[step]).length < 2) return;
  ConsoleTool.printError("parseNode 节点同名啦 ：", names.slice(0, step + 1).join("."));
}

/** Returns the component that a node's suffix stands for. */
export function nodeName2CompName(name: string) {
  const colon = name.lastIndexOf(":");
  if (colon < 0) return undefined;
  const suffix = name.slice(colon + 1);
  const component = ComponentNameMap[suffix];
  if (!component) Log.e(TAG, "nodeName2CompName compKey err: ", suffix);
  return component;
}

/** Returns the value to bind to a field: a component of the node, or the node itself. */
export function getReference(node: Node, { type }: Pick<NodeBinding, "type">) {
  if (!(node instanceof Node)) {
    Log.e(TAG, "getReference node not instanceof", Node.name);
    return node;
  }
  const wanted = type ?? nodeName2CompName(node.name);
  if (!wanted || wanted === Node || wanted === "Node") return node;
  return node.getComponent(wanted as ComponentKey);
}

/**
 * Expands ranges: "item[1-3].icon" is three paths, "item[1,4]" two, and "item[01-12]" counts with two digits.
 */
export function expandPath(path: string): string[] {
  const [, before, choice, after] = /^([^[]*)\[([^\]]*)\](.*)$/.exec(path) ?? [];
  if (choice === undefined) return [path];
  return choice
    .split(",")
    .flatMap(expandRange)
    .map((value) => before + value + after);
}

function expandRange(choice: string): string[] {
  const [, from, to] = /^\s*(\d+)\s*-\s*(\d+)\s*$/.exec(choice) ?? [];
  if (from === undefined) return [choice.trim()];
  const digits = /^0\d$/.test(from) ? 2 : 1;
  const first = Number(from);
  return Array.from({ length: Math.max(0, Number(to) - first + 1) }, (_, i) =>
    String(first + i).padStart(digits, "0"),
  );
}
