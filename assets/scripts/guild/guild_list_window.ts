import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { EditBox } from "#engine/widgets/edit_box";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { GuildManager } from "./gamedata_guild";

/** Seconds until the list can be refreshed again. */
const REFRESH_COOLDOWN_SECONDS = 3;

/** Guilds that the player can join, and a button to create one. */
@component("guild_list_window")
export class GuildListWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_list_window";
  static readonly nodeConfig = {
    editEvents: [{ node: "edit_box:edi", key: "textChanged", handler: "onTyped" }],
  };

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("edit_box:edi") editBox: EditBox;
  @ncg({ path: "refresh", type: "Button" }) refreshButton: Button;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg("none") none: Node;
  private hasJoined = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_JOIN_SUCCESS, this.onJoined, this);
    Notifier.listen(GameEventType.GUILD_PLAYER_INFO, this.onPlayerChanged, this);
  }

  override onShow() {
    void this.requestList();
  }

  private async requestList() {
    const response = await runExclusively(this, () => sendRequestWithRetry("GuildList"));
    return this.showGuilds(response);
  }

  /** Shows the guilds in a response. Returns false if the request failed. */
  private showGuilds(response?: { Code?: number; Data?: SentSnapshot }) {
    if (response?.Code !== 0 || !this.isAlive) return false;
    const guilds = new GameObjectMap(GameEntity.GameGuildRecommendObj);
    guilds.MsgReadFromBuffer(response.Data);
    const shown = guilds.values().filter(Boolean);
    this.none.active = shown.length === 0;
    this.list.createCellListByData(shown);
    return true;
  }

  onTyped() {
    const digits = this.editBox.text.replace(/\D/g, "");
    if (digits === this.editBox.text) return;
    this.editBox.text = digits;
    this.editBox.blur();
  }

  @ccg("search")
  async onClickSearch() {
    const { text } = this.editBox;
    if (!text) return GF.showTip("i18n_910");
    this.showGuilds(await sendRequestOnce("GuildSearch", { GuildId: Number(text) }));
  }

  @ccg("refresh")
  async onClickRefresh() {
    if (!(await this.requestList())) return;
    this.setCoolingDown(true);
    this.scheduleOnce(() => this.setCoolingDown(false), REFRESH_COOLDOWN_SECONDS);
  }

  private setCoolingDown(isCoolingDown: boolean) {
    this.refreshButton.interactable = !isCoolingDown;
    GF.setNodeGray(this.refreshButton.node, isCoolingDown, true);
  }

  @ccg("create")
  onClickCreate() {
    this.close();
    openWindow("guild_create_window");
  }

  /** Opens the guild if it approves the player's application while the list is still open. */
  private onPlayerChanged() {
    if (GuildManager.isJoinGuild()) this.onJoined();
  }

  private onJoined() {
    if (this.hasJoined) return;
    this.hasJoined = true;
    this.close();
    GuildManager.gotoGuildView();
  }

  @ccg("close")
  onClickClose() {
    this.close();
  }
}
