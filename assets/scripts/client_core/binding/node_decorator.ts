import type { BoundValue, ListIn, PathIn, WithField } from "./bound_types";
import type { ClickRecord, NodeBinding, NodeConfig } from "./node_config";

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
 *
 * The compiler infers `Screen` and `Field` from the decorated field, to check the path and the field's type.
 */
export function ncg<
  Screen extends object,
  Field extends string,
  const Path extends string = never,
  const List extends NodeBinding["list"] = never,
  const Type extends NodeBinding["type"] = undefined,
>(
  binding: PathIn<Screen, Path> | NodeBinding<PathIn<Screen, Path>, ListIn<Screen, List>, Type>,
): (screen: WithField<Screen, Field, BoundValue<Path, List, Type>>, field: Field) => void;
export function ncg(binding: string | NodeBinding) {
  return (prototype: object, field: string) => {
    getOwnConfig(prototype)[field] = binding;
  };
}

type ClickTarget<Path = string> = Path | (Omit<ClickRecord, "handler" | "node"> & { node: Path });

/**
 * Calls a method when a button is tapped, with the touch and the binding's `customEventData`:
 *
 *     @ccg("window.close:but") onClose() {}
 *
 * With `check`, calls it when a toggle changes, with the toggle instead of the touch.
 */
export function ccg<Screen extends object, const Path extends string>(
  targets: ClickTarget<PathIn<Screen, Path>> | ClickTarget<PathIn<Screen, Path>>[],
) {
  return (prototype: Screen, handler: string) => {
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
