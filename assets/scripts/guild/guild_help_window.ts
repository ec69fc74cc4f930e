import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { WelfaresHelpWindow } from "#scripts/commons/windows/welfares_help_window";

const DEFAULT_TITLE_TEXT = "i18n_281";

interface Help {
  title?: string;
  /** Topic in `HelpConfigData`. */
  name: string;
}

/** A help window with a title of its own. */
@component("guild_help_window")
export class GuildHelpWindow extends WelfaresHelpWindow {
  static override readonly resPath = "prefab/hall/guild/guild_help_window";

  @ncg("window.head.ribbon.title:lab") title: Label;

  override onShow(help: Help) {
    this.title.text = help.title || DEFAULT_TITLE_TEXT;
    super.onShow(help);
  }
}
