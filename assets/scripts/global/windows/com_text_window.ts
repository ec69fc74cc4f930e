import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { stretchScroll } from "#scripts/global/widgets/stretch_panel";
import { PopUp } from "./pop_up";

/** Minimum height of the board with the text. */
const MIN_HEIGHT = 200;
/** Maximum height of the board with the text. */
const MAX_HEIGHT = 760;

/** Shows a text of any length. */
@component("com_text_window")
export class ComTextWindow extends PopUp {
  static readonly resPath = "prefab/common/com_text_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.board") board: Node;
  @ncg("window.board.content:scroll") scroll: ScrollView;
  @ncg("window.board.content:scroll.view.text:ric") content: RichText;

  override onShow({ title, content = "" }: { title?: string; content?: string } = {}) {
    if (title) this.title.text = title;
    this.content.text = content;
    this.content.measure();
    const margins = this.board.height - this.scroll.node.height;
    const height = Math.max(MIN_HEIGHT, Math.min(this.content.node.height + margins, MAX_HEIGHT));
    if (this.windowNode) stretchScroll(this.windowNode, this.board, this.scroll, height);
    this.scroll.scrollToTop();
  }
}
