import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { RegServerUint } from "#scripts/entity/server_records";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendMessage } from "#scripts/protocol/send_message";

/** A game server, with the player's character on it. */
@component("server_item")
export class ServerItem extends CommonTableCell {
  @ncg("name:lab") serverNameLabel: Label;
  @ncg("current") current: Node;
  @ncg("new") newMark: Node;
  @ncg("full") fullMark: Node;
  @ncg("player") player: Node;
  @ncg("player.head") head: Node;
  @ncg("player.power:lab") power: Label;
  @ncg("nobody") nobody: Node;
  @ncg("server_line") line: Node;
  private serverId = 0;

  override updateView(index: number, { ServerId }: { ServerId: number }, view: CommonTableView) {
    this.serverId = ServerId;
    this.serverNameLabel.text = SystemInfo.serverNames?.[ServerId] ?? `i18n_956(${ServerId})`;
    const server = GameDataServer.getServer(ServerId);
    const isNewest = ServerId === GameDataServer.curOpenServerId;
    this.current.active = this.isCurrent;
    this.newMark.active = isNewest && !this.isCurrent;
    // New players go to the newest server. Other servers are shown as full, unless the player has a character
    // there.
    this.fullMark.active = !isNewest && !server;
    this.line.active = index < (view.getCellDatalist()?.length ?? 0) - 1;
    this.showPlayer(server);
  }

  @ccg("")
  onClickServer() {
    if (this.isCurrent) return;
    const { serverId: ServerId } = this;
    const okCallback = () => sendMessage("MultiServerSwitch", { UserId: core.UserInfo.userId, ServerId });
    openWindow("server_confirm_window", {
      title: "i18n_346",
      content: "i18n_347",
      showCancel: true,
      okCallback,
    });
  }

  private get isCurrent() {
    return this.serverId === core.UserInfo.serverId;
  }

  private showPlayer(server: RegServerUint | undefined) {
    this.player.active = server !== undefined;
    this.nobody.active = !server;
    if (!server) return;
    this.power.text = Util.formatNumber(server.PlayerFp);
    // The list of the player's servers contains no avatars.
    const url = this.isCurrent ? core.UserInfo.avatarUrl : "";
    CommonHead.createHead({ parent: this.head, url, scale: 0.72 });
  }
}
