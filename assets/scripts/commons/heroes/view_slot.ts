import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { GF } from "#scripts/global/facts/global_functions";

/** A place for a widget of another feature. It loads with its first data. */
export class ViewSlot<Widget> {
  private widget: Widget | undefined = undefined;
  private fill: ((widget: Widget) => void) | undefined = undefined;
  private isLoading = false;

  constructor(
    private readonly place: Node,
    private readonly name: ComponentName,
  ) {}

  /** Left out, the place is hidden. Of several calls the last one counts. */
  show(fill?: (widget: Widget) => void) {
    this.place.active = fill !== undefined;
    this.fill = fill;
    if (!fill) return;
    if (this.widget) fill(this.widget);
    else this.load();
  }

  private load() {
    if (this.isLoading) return;
    this.isLoading = true;
    GF.addView(this.name, this.place, undefined, (node) => {
      this.widget = node.getComponent(this.name) as Widget;
      this.fill?.(this.widget);
    });
  }
}
