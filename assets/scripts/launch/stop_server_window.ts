import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { PopUp } from "#scripts/global/windows/pop_up";
import { type StopServerNotice, stopServerNotices } from "./stop_server_notices";

/** Shows a notice from the operators. Long texts can be scrolled. */
@component("stop_server_window")
export class StopServerWindow extends PopUp {
  static readonly resPath = "prefab/launch/stop_server_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.board.content:scroll") scroll: ScrollView;
  @ncg("window.board.content:scroll.view.text:ric") content: RichText;

  override onShow({ title, content }: StopServerNotice) {
    this.title.text = title;
    this.content.text = content;
  }

  @ccg("window.confirm:but")
  override onClickClose() {
    this.close(true);
  }

  /** Only continues the game if the player has closed the notice. */
  override onClose(isClosedByPlayer = false) {
    const notice = this.showParam as StopServerNotice;
    stopServerNotices.onClosed(notice, isClosedByPlayer);
    if (isClosedByPlayer) notice.callback?.();
  }
}
