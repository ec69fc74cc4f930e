import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import { GUILD_ICON_COUNT } from "#scripts/game_data/rules/guild_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";

/** One of the icons that a guild can have. */
@component("guild_create_icon_item")
export class GuildCreateIconItem extends BaseComponent {
  @ncg("icon:spr") sprite: Sprite;
  @ncg("chosen") chosenMark: Node;
  private icon = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUIDE_ICON_SELECT, this.markChosen, this);
  }

  init(icon: number, chosenIcon = 1) {
    this.initParse();
    this.icon = icon;
    showGuildIcon(this.sprite, icon);
    this.markChosen(chosenIcon);
  }

  private markChosen(icon: number) {
    this.chosenMark.active = icon === this.icon;
  }

  @ccg("")
  onClickIcon() {
    Notifier.trigger(GameEventType.GUIDE_ICON_SELECT, this.icon);
  }
}

/** Fills a list with all icons. Reuses its cells, and adds copies of the template for the rest. */
export function showIcons(content: Node, template: Node, chosenIcon: number) {
  for (let icon = 1; icon <= GUILD_ICON_COUNT; icon++) {
    const cell = content.children[icon - 1] ?? content.addChild(GF.instantiate(template));
    cell.active = true;
    GF.addScriptComponent(cell, GuildCreateIconItem).init(icon, chosenIcon);
  }
}
