import { component } from "#engine/component";
import { HelpListWindow } from "#scripts/global/windows/help_list_window";

@component("gvg_help_window")
export class GvgHelpWindow extends HelpListWindow {
  override onShow() {
    super.onShow({ title: "i18n_29500012", name: "GVGMap" });
  }
}
