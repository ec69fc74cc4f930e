import { component } from "#engine/component";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** One paragraph in a window that explains a feature. */
@component("guild_help_item")
export class GuildHelpItem extends BaseComponent {
  @ncg("desc:ric") desc: RichText;

  /** `desc` is a text key. */
  init(desc: string) {
    this.desc.text = desc;
  }
}
