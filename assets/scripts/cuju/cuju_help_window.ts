import { component } from "#engine/component";
import { HelpListWindow } from "#scripts/global/windows/help_list_window";

/** The rules of the Sky City. */
@component("cuju_help_window")
export class CujuHelpWindow extends HelpListWindow {
  override onShow() {
    super.onShow({ title: "i18n_281", name: "cujv" });
  }
}
