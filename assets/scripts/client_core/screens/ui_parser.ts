import type { Component } from "#engine/component";
import { UIComponent } from "./ui_component";
import { collectStatics } from "./ui_type";

/** Sets the fields of a new component to the values in its class and its prefab. */
export class UIParserAbility {
  parseUI() {
    Object.assign(this, ...collectStatics(this, "uiProps"));
    (this as unknown as Component).node.getComponent(UIComponent)?.assignTo(this);
  }
}
