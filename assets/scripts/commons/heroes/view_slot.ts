import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { GF } from "#scripts/global/definitions/global_functions";

/** A container for a widget of another feature, which loads when it is first filled. */
export class ViewSlot<Widget> {
  private widget: Widget | undefined = undefined;
  private fill: ((widget: Widget) => void) | undefined = undefined;
  private isLoading = false;

  constructor(
    private readonly holder: Node,
    private readonly name: ComponentName,
  ) {}

  /** Fills the widget, or hides it without `fill`. While it is loading, only the last call counts. */
  show(fill?: (widget: Widget) => void) {
    this.holder.active = fill !== undefined;
    this.fill = fill;
    if (!fill) return;
    if (this.widget) fill(this.widget);
    else this.load();
  }

  private load() {
    if (this.isLoading) return;
    this.isLoading = true;
    GF.addView(this.name, this.holder, undefined, (node) => {
      this.widget = node.getComponent(this.name) as Widget;
      this.fill?.(this.widget);
    });
  }
}
