import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/base_component";
import { core } from "#scripts/client_core/core_module";

/** Follows the links in a letter. */
@component("mail_content")
export class MailContent extends BaseComponent {
  /** Letters come from outside: an address may only lead to a web page. */
  onClickUrl(_event: unknown, url: string) {
    if (/^https?:\/\//i.test(url)) core.Device.openUrl({ url });
  }
}
