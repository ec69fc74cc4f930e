import { component } from "#engine/component";
import { Align } from "#engine/widgets/align";

/** Keeps its node at the upper edge of the scene, which starts below the phone's notch. */
@component("nodeWidgetTop")
export class NodeWidgetTop extends Align {
  override top = 0;
}
