import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { BACKDROP_OPACITY } from "#kit/palette";
import { BaseWindow } from "#scripts/client_core/base_window";
import { ccg, ncg } from "#scripts/client_core/node_decorator";

/** A text of any length, to be read at leisure. */
@component("com_text_window")
export class ComTextWindow extends BaseWindow {
  static readonly resPath = "prefab/common/com_text_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.board.content:scroll") scroll: ScrollView;
  @ncg("window.board.content:scroll.view.text:ric") content: RichText;

  override onShow({ title, content = "" }: { title?: string; content?: string } = {}) {
    if (title) this.title.text = title;
    this.content.text = content;
    this.scroll.scrollToTop();
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
