import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Contains the talent trees, which are created again each time the window is shown. */
@component("personal_mastery_window")
export class PersonalMasteryHelpWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/mastery/personal_mastery_window";

  @ncg("window.holder") holder: Node;

  override onShow() {
    UIUtils.addView("personal_mastery_view", this.holder, undefined, (view) => {
      // Keep only the newest view, because a window that was shown twice in a row has requested two.
      for (const other of [...this.holder.children]) if (other !== view) other.destroy();
    });
  }
}
