import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/base_component";
import { ccg } from "#scripts/client_core/node_decorator";
import { openWindow } from "#scripts/global/open_window";

/** The way to the kinds of pets, by which the bonds of skills count them. */
@component("partner_type_com")
export class PartnerTypeCom extends BaseComponent {
  @ccg("inner:but")
  onClickBonds() {
    openWindow("partner_type_window");
  }
}
