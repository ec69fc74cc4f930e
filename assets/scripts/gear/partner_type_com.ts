import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { openWindow } from "#scripts/global/windows/open_window";

/** Button that opens the list of pets by kind. Some skills depend on the number of active pets of a kind. */
@component("partner_type_com")
export class PartnerTypeCom extends BaseComponent {
  @ccg("inner:but")
  onClickBonds() {
    openWindow("partner_type_window");
  }
}
