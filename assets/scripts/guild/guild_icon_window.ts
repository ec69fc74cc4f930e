import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { PopUp } from "#scripts/global/windows/pop_up";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { closeOnSuccess } from "./close_on_success";
import { GuildManager } from "./gamedata_guild";
import { showIcons } from "./guild_create_icon_item";

@component("guild_icon_window")
export class GuildIconWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_icon_window";

  @ncg("window.list.content") content: Node;
  @ncg("window.item") template: Node;
  private icon = 1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUIDE_ICON_SELECT, this.onSelected, this);
  }

  override onShow() {
    this.icon = GuildManager.gameGuildInfo?.GuildIcon || 1;
    showIcons(this.content, this.template, this.icon);
  }

  private onSelected(icon: number) {
    this.icon = icon;
  }

  @ccg("window.save")
  async onClickSave() {
    closeOnSuccess(this, await sendRequestOnce("AlterGuideIcon", { IconId: this.icon }));
  }
}
