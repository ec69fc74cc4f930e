import { component } from "#engine/component";
import { Align } from "#engine/widgets/align";

/** Keeps its node at the upper edge of the screen. The page itself begins below the phone's camera. */
@component("nodeWidgetTop")
export class NodeWidgetTop extends Align {
  override top = 0;
}
