import { component } from "#engine/component";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Opens the links in a mail. */
@component("mail_content")
export class MailContent extends BaseComponent {
  /** Opens a web page. Ignores all other links, because the mail's text may come from outside of the game. */
  onClickUrl(_event: unknown, url: string) {
    if (/^https?:\/\//i.test(url)) core.Device.openUrl({ url });
  }
}
