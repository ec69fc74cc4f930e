import { Component, component } from "#engine/component";
import { Label, textStyle } from "#engine/widgets/label";
import { palette } from "#kit/palette";

/** How far the shadow falls, as a share of the letters' size. */
const FALL = 0.07;

/** Gives the label on its node an outline with a shadow, for words on a bright picture. */
@component("common_label_shadow")
export class CommonLabelShadow extends Component {
  override onLoad() {
    const label = this.getComponent(Label);
    if (!label) return;
    const { outline = palette.textOutline, outlineWidth } = label.style;
    label.style = textStyle({ outline, outlineWidth: outlineWidth || 3, lip: FALL }, label.style);
  }
}
