import { component } from "#engine/component";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Follows the links in a letter. */
@component("mail_content")
export class MailContent extends BaseComponent {
  /** Letters come from outside: an address may only lead to a web page. */
  onClickUrl(_event: unknown, url: string) {
    if (/^https?:\/\//i.test(url)) core.Device.openUrl({ url });
  }
}
