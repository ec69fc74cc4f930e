import { component } from "#engine/component";
import type { RichText } from "#engine/widgets/rich_text";
import { BaseComponent } from "#scripts/client_core/base_component";
import { ncg } from "#scripts/client_core/node_decorator";

/** One thing to know, for windows that explain a feature. */
@component("guild_help_item")
export class GuildHelpItem extends BaseComponent {
  @ncg("desc:ric") desc: RichText;

  /** `desc` is a text key. */
  init(desc: string) {
    this.desc.text = desc;
  }
}
