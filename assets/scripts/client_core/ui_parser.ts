import type { Component } from "#engine/component";
import { collectStatics } from "./ui_type";
import UIComponent from "./ui_component";

/** Gives a new component what its class and its prefab hold ready for it. */
export class UIParserAbility {
  parseUI() {
    Object.assign(this, ...collectStatics(this, "uiProps"));
    (this as unknown as Component).node.getComponent(UIComponent)?.handOver(this);
  }
}
