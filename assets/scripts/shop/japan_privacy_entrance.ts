import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { JapanPrivacy } from "./japan_privacy";

/** The way to the legal notice, in the banner of a shop page. */
@component("japan_privacy_entrance")
export class JapanPrivacyEntrance extends BaseComponent {
  /** Called whenever the page shows. */
  init() {
    this.node.active = JapanPrivacy.isOpen();
  }

  @ccg("")
  onClick() {
    JapanPrivacy.showWindow();
  }
}
