import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { stretchPanel } from "#scripts/global/widgets/stretch_panel";

/** Maximum height of the text. Longer texts get a smaller font. */
const MAX_TEXT_HEIGHT = 720;

/** A window with a short text, as high as the text needs. */
export class TextWindow extends BaseWindow {
  override mask = BACKDROP_OPACITY;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.content") area: Node;
  @ncg("window.content.text:lab") content: Label;
  /** Minimum height of the text's area. */
  private minHeight = 0;

  override onLoad() {
    super.onLoad();
    this.minHeight = this.area.height;
  }

  /** Shows a title and a text. If one is missing, the prefab's own is kept. */
  protected showText(title?: string, content?: string) {
    if (title) this.title.text = title;
    if (content !== undefined) this.content.text = content;
    this.content.overflow = "grow";
    const { node } = this.content;
    if (node.height > MAX_TEXT_HEIGHT) {
      this.content.overflow = "shrink";
      node.height = MAX_TEXT_HEIGHT;
    }
    if (this.windowNode) stretchPanel(this.windowNode, this.area, Math.max(this.minHeight, node.height));
  }
}
