import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import GameDataWorldBoss from "./gamedata_worldboss";
import { WorldbossRankGuildItem } from "./worldboss_rank_guild_item";
import { FIRST_LISTED_RANK, WorldbossRankPlayerItem } from "./worldboss_rank_player_item";
import { WorldbossRankTopItem } from "./worldboss_rank_top_item";

enum Tab {
  Players = 0,
  Guilds = 1,
}

const PODIUM_SIZE = FIRST_LISTED_RANK - 1;
const STEP_HEIGHTS = [57, 41, 29];
const TOGGLES_PATH = "bottom_bg.toggleGroup";

/** Rankings of players and guilds by their damage to the boss. */
@component("worldboss_rank_window")
export class WorldbossRankWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/worldboss/worldboss_rank_window";
  static override readonly values = ["rankItemPrefab", "guildRankItemPrefab"];

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg({ list: "content.rank_item[0-2]", comp: WorldbossRankTopItem, type: WorldbossRankTopItem })
  topItems: WorldbossRankTopItem[];
  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("common_table_view.none") listNone: Node;
  @ncg("none") none: Node;
  @ncg("player") player: Node;
  @ncg({ path: "player.player_item", comp: WorldbossRankPlayerItem, type: WorldbossRankPlayerItem })
  ownRow: WorldbossRankPlayerItem;
  @ncg("guild") guild: Node;
  @ncg({ path: "guild.guild_item", comp: WorldbossRankGuildItem, type: WorldbossRankGuildItem })
  ownGuildRow: WorldbossRankGuildItem;
  @ncg("bottom_bg.location") location: Node;
  @ncg("bottom_bg.reward") reward: Node;
  @ncg("help") help: Node;
  @ncg({ path: `${TOGGLES_PATH}.Toggle1`, type: "Toggle" }) firstToggle: Toggle;
  declare rankItemPrefab: Prefab;
  declare guildRankItemPrefab: Prefab;
  private tab = Tab.Players;
  /** Whether the players' ranking has to be loaded again. */
  private needsReload = true;

  override onLoad() {
    super.onLoad();
    this.location.active = false;
    this.help.active = false;
    this.reward.active = true;
    for (const [i, item] of this.topItems.entries()) {
      item.setBtmPosition({ x: 0, y: STEP_HEIGHTS[i] });
      item.clearAll();
    }
    // Load the ranking again after a login, because requests on the old connection never get a response.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.showTab, this);
    Notifier.listen(GameEventType.WORLDBOSS_CHANGE, this.showTab, this);
  }

  override onShow() {
    this.needsReload = true;
    this.tab = Tab.Players;
    this.firstToggle.setQuietly(true);
    void this.showPlayerList();
  }

  async showPlayerList() {
    this.showOwnRow(Tab.Players);
    const { needsReload } = this;
    this.needsReload = false;
    const entries = await GameDataWorldBoss.getPlayerRankList(needsReload);
    if (!this.isShown(Tab.Players)) return;
    for (const [i, item] of this.topItems.entries()) item.initWbPlayerData(entries[i]);
    this.listNone.active = false;
    this.fillList(this.rankItemPrefab, entries);
    const { idx, data } = GameDataWorldBoss.getSelfPlayerRankData();
    this.ownRow.updateView(idx - FIRST_LISTED_RANK, data);
  }

  async getShowGuildList() {
    this.showOwnRow(Tab.Guilds);
    const entries = await GameDataWorldBoss.getGuildRankList();
    if (!this.isShown(Tab.Guilds)) return;
    for (const [i, item] of this.topItems.entries()) item.initWbGuildData(entries[i]);
    this.listNone.active = entries.length === 0;
    this.fillList(this.guildRankItemPrefab, entries);
    const hasGuild = GameDataPlayer.getGamePlayer().GuildManager.GuildId > 0;
    const ownGuild = hasGuild ? GameDataWorldBoss.getSelfGuildRankData() : null;
    this.ownGuildRow.updateView(ownGuild ? ownGuild.idx - FIRST_LISTED_RANK : 0, ownGuild?.data);
  }

  @ccg([
    { node: `${TOGGLES_PATH}.Toggle1`, customEventData: Tab.Players },
    { node: `${TOGGLES_PATH}.Toggle2`, customEventData: Tab.Guilds },
  ])
  onClickToggle(_event: unknown, index: Tab) {
    if (index === this.tab) return;
    this.tab = index;
    this.showTab();
  }

  @ccg("bottom_bg.close")
  onClickClose() {
    this.close();
  }

  @ccg("bottom_bg.reward")
  onClickLocation() {
    openWindow("worldboss_reward_window", { page: this.tab });
  }

  /** Whether the tab is still shown. The player may have switched tabs while its ranking was loading. */
  private isShown(tab: Tab) {
    return this.isAlive && this.isShow && this.tab === tab;
  }

  private showTab() {
    void (this.tab === Tab.Guilds ? this.getShowGuildList() : this.showPlayerList());
  }

  private showOwnRow(tab: Tab) {
    this.player.active = tab === Tab.Players;
    this.guild.active = tab === Tab.Guilds;
  }

  private fillList(cell: Prefab, entries: readonly unknown[]) {
    this.none.active = false;
    this.list.setCellItemPrefab(cell);
    this.list.clearCellList();
    this.list.createCellListByData(entries.slice(PODIUM_SIZE));
  }
}
