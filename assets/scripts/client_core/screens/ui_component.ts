import { Component, component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { getFrame, type SpriteFrame } from "#engine/sprite_frame";

/**
 * Holds cell templates and images for a screen, on the root of its prefab. Their keys are the names of the
 * screen's fields that receive them.
 */
@component("ui_component")
export class UIComponent extends Component {
  static override readonly values = ["dependsPfbsToThis", "dependsImgsToThis"];

  dependsPfbsToThis: { key: string; prefabItem: Prefab }[] = [];
  dependsImgsToThis: { key: string; spriteItem: SpriteFrame | string }[] = [];

  assignTo(screen: object) {
    const fields = screen as Record<string, unknown>;
    for (const { key, prefabItem } of this.dependsPfbsToThis) fields[key] = prefabItem;
    for (const { key, spriteItem } of this.dependsImgsToThis) {
      fields[key] = typeof spriteItem === "string" ? getFrame(spriteItem) : spriteItem;
    }
  }
}

export { UIComponent as default };
