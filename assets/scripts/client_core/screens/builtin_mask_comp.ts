import { Component, component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Graphics } from "#engine/widgets/graphics";
import { palette } from "#kit/palette";

/** Dims what is behind a screen. Fades in each time the screen is shown. */
@component("builtin_mask_comp")
export class BuiltinMaskComp extends Component {
  static override readonly values = ["opacity"];

  private _opacity = 0;

  /** Opacity of the backdrop, 0 to 255. */
  get opacity() {
    return this._opacity;
  }

  set opacity(value: number) {
    this._opacity = value;
    if (!this.enabledInHierarchy) return;
    tweens.stopTarget(this.node);
    this.node.opacity = value;
  }

  override onLoad() {
    this.node.on(NodeEvent.size, this.draw, this);
    this.draw();
  }

  override onEnable() {
    this.node.opacity = 0;
    tween(this.node).to(0.15, { opacity: this._opacity }).start();
  }

  override onDisable() {
    tweens.stopTarget(this.node);
  }

  private draw() {
    const graphics = this.getComponent(Graphics) ?? this.addComponent(Graphics);
    const { x, y, width, height } = this.node.box;
    graphics.clear();
    graphics.fillColor = palette.backdrop;
    graphics.rect(x, y, width, height);
  }
}
