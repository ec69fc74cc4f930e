import { component } from "#engine/component";
import { BaseView } from "#scripts/client_core/screens/base_view";

/** A page that a tab container loads. */
@component("tabs_page_view")
export class TabsPageView extends BaseView {
  /** Called with the data that the tab was opened with, if there is any. */
  openData(_data: unknown) {}
}
