import type { Component } from "#engine/component";
import { collectStatics } from "#scripts/client_core/screens/ui_type";
import type { NodeConfig } from "./node_config";
import { NodeParser } from "./node_parser";

/** The bindings of all classes of a line of descent; a child may bind a field of its parent anew. */
function joinConfigs(configs: NodeConfig[]): NodeConfig | undefined {
  if (configs.length < 2) return configs[0];
  return {
    ...Object.assign({}, ...configs),
    clickEvents: configs.flatMap((config) => config.clickEvents ?? []),
    editEvents: configs.flatMap((config) => config.editEvents ?? []),
    params: Object.assign({}, ...configs.map((config) => config.params)),
  };
}

/** Binds a component to the nodes that its class names. */
export class NodeParserAbility {
  parseNode() {
    NodeParser.parse(this as unknown as Component, joinConfigs(collectStatics(this, "nodeConfig")));
  }
}
