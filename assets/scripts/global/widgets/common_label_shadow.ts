import { Component, component } from "#engine/component";
import { Label, textStyle } from "#engine/widgets/label";
import { palette } from "#kit/palette";

/** Offset of the shadow, as a share of the font size. */
const SHADOW_OFFSET = 0.07;

/** Adds an outline and a shadow to the label of its node, for text on a bright image. */
@component("common_label_shadow")
export class CommonLabelShadow extends Component {
  override onLoad() {
    const label = this.getComponent(Label);
    if (!label) return;
    const { outline = palette.textOutline, outlineWidth } = label.style;
    label.style = textStyle({ outline, outlineWidth: outlineWidth || 3, lip: SHADOW_OFFSET }, label.style);
  }
}
