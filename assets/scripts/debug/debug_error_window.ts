import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { PopUp } from "#scripts/global/windows/pop_up";

/** The last errors since the game started. */
@component("debug_error_window")
export class DebugErrorWindow extends PopUp {
  static readonly resPath = "debug/debug_error_window";

  override animType = AnimationType.None;

  @ncg("window.none") noErrors: Node;
  @ncg("window.list:scroll.view.content") list: Node;
  @ncg("window.list:scroll.view.content.line") template: Node;

  override onShow() {
    this.noErrors.active = core.ErrorModule.getErrorCount() === 0;
    this.template.active = false;
    if (this.noErrors.active) return;
    for (const text of core.ErrorModule.getErrors()) {
      const row = this.list.addChild(UIUtils.instantiate(this.template));
      row.active = true;
      const label = row.getComponent(Label);
      if (!label) continue;
      label.notI18n$ = true;
      label.text = text;
    }
  }
}
