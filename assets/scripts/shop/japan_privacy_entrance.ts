import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { JapanPrivacy } from "./japan_privacy";

/** Button on the banner of a shop page that opens the legal notice. */
@component("japan_privacy_entrance")
export class JapanPrivacyEntrance extends BaseComponent {
  /** Called each time the page is shown. */
  init() {
    this.node.active = JapanPrivacy.isOpen();
  }

  @ccg("")
  onClick() {
    JapanPrivacy.showWindow();
  }
}
