import { component } from "#engine/component";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Opens the links in a mail. */
@component("mail_content")
export class MailContent extends BaseComponent {
  /** Only opens web pages, because mail comes from outside. */
  onClickUrl(_event: unknown, url: string) {
    if (/^https?:\/\//i.test(url)) core.Device.openUrl({ url });
  }
}
