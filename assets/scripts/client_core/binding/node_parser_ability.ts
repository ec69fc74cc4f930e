import type { Component } from "#engine/component";
import { collectStatics } from "#scripts/client_core/screens/ui_type";
import type { NodeConfig } from "./node_config";
import { NodeParser } from "./node_parser";

/** Merges the bindings of a class and its parent classes. A child class may rebind a field of its parent. */
function mergeConfigs(configs: NodeConfig[]): NodeConfig | undefined {
  if (configs.length < 2) return configs[0];
  return {
    ...Object.assign({}, ...configs),
    clickEvents: configs.flatMap((config) => config.clickEvents ?? []),
    editEvents: configs.flatMap((config) => config.editEvents ?? []),
    params: Object.assign({}, ...configs.map((config) => config.params)),
  };
}

/** Binds a component to the nodes specified in its class. */
export class NodeParserAbility {
  parseNode() {
    NodeParser.parse(this as unknown as Component, mergeConfigs(collectStatics(this, "nodeConfig")));
  }
}
