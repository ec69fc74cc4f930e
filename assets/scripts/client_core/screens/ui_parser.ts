import type { Component } from "#engine/component";
import UIComponent from "./ui_component";
import { collectStatics } from "./ui_type";

/** Gives a new component what its class and its prefab hold ready for it. */
export class UIParserAbility {
  parseUI() {
    Object.assign(this, ...collectStatics(this, "uiProps"));
    (this as unknown as Component).node.getComponent(UIComponent)?.handOver(this);
  }
}
