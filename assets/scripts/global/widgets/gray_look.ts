import { toGray } from "#engine/color";
import type { Node } from "#engine/node";
import { Label, type TextStyle, textStyle } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { Log } from "#scripts/client_core/reports/log";

/** Original and gray style of the labels that were grayed out. */
const stylesByLabel = new WeakMap<Label, { normalStyle: TextStyle; grayStyle: TextStyle }>();

/** Grays out what the player can't use. Touches still work. */
export class GrayLookAbility {
  setLabelGray(label: Label, isGray: boolean) {
    if (!(label instanceof Label)) return Log.e("GlobalFunc", "setLabelGray label error!");
    const before = stylesByLabel.get(label);
    const wasGray = before?.grayStyle === label.style;
    if (isGray === wasGray) return;
    if (!isGray && before) {
      label.style = before.normalStyle;
      return;
    }
    const { color, outline } = label.style;
    const normalStyle = label.style;
    const grayStyle = textStyle({ color: toGray(color), outline: outline && toGray(outline) }, normalStyle);
    stylesByLabel.set(label, { normalStyle, grayStyle });
    label.style = grayStyle;
  }

  setSpriteGray(sprite: Sprite, isGray: boolean) {
    if (sprite instanceof Sprite) sprite.gray = isGray;
    else Log.e("GlobalFunc", "setLabelGray sprite error!");
  }

  setNodeGray(node: Node, isGray: boolean, isRecursive = false) {
    const sprite = node.getComponent(Sprite);
    const label = node.getComponent(Label);
    if (sprite) this.setSpriteGray(sprite, isGray);
    if (label) this.setLabelGray(label, isGray);
    if (isRecursive) for (const child of node.children) this.setNodeGray(child, isGray, true);
  }
}
