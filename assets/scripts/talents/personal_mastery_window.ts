import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

/** Holds the talent trees, anew each time it is shown. */
@component("personal_mastery_window")
export class PersonalMasteryHelpWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/mastery/personal_mastery_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.holder") holder: Node;

  override onShow() {
    UIUtils.addView("personal_mastery_view", this.holder, undefined, (view) => {
      // Shown twice in a row, the window has asked for two.
      for (const other of [...this.holder.children]) if (other !== view) other.destroy();
    });
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
