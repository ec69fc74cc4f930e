import type { ClickRecord, NodeBinding, NodeConfig } from "./node_config";
import type { BoundValue } from "./node_parser_comp_map";

/**
 * Returns the bindings of this class only. Those of its parent classes are added when a component is bound.
 */
function getOwnConfig(prototype: object): NodeConfig {
  const type = prototype.constructor as { nodeConfig?: NodeConfig };
  if (!Object.hasOwn(type, "nodeConfig")) type.nodeConfig = {};
  return type.nodeConfig as NodeConfig;
}

/**
 * Binds a field to a node of the prefab:
 *
 *     @ncg("window.title:lab") title: Label;
 *     @ncg({ list: "window.star[1-5]", type: Sprite }) stars: Sprite[];
 */
export function ncg<Path extends string>(
  path: Path,
): <Field extends string>(prototype: { [Name in Field]?: BoundValue<Path> }, field: Field) => void;
export function ncg(binding: NodeBinding): (prototype: object, field: string) => void;
export function ncg(binding: string | NodeBinding) {
  return (prototype: object, field: string) => {
    getOwnConfig(prototype)[field] = binding;
  };
}

type ClickTarget = string | Omit<ClickRecord, "handler">;

/**
 * Calls a method when a button is tapped, with the touch and the binding's `customEventData`:
 *
 *     @ccg("window.close:but") onClose() {}
 *
 * With `check`, calls it when a toggle changes, with the toggle instead of the touch.
 */
export function ccg(targets: ClickTarget | ClickTarget[]) {
  return (prototype: object, handler: string) => {
    const config = getOwnConfig(prototype);
    const records = [targets]
      .flat()
      .map((target) => (typeof target === "string" ? { node: target } : target));
    config.clickEvents = [
      ...(config.clickEvents ?? []),
      ...records.map((record) => ({ ...record, handler })),
    ];
  };
}
