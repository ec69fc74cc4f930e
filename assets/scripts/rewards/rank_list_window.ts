import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { GuildRankListItem } from "./guild_rank_list_item";
import { FIRST_LISTED_RANK, RankListItem } from "./rank_list_item";
import { RankListTopPlayer } from "./rank_list_top_player";

enum Tab {
  Progress = 0,
  Guild = 1,
}

const TOGGLES_PATH = "window.bottom_bg.toggleGroup";

/** The rankings of players and guilds. */
@component("rank_list_window")
export class RankListWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/rank_list/rank_list_window";
  static override readonly values = ["rankItemPrefab", "guildRankItemPrefab"];

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ list: "window.content.rank_item[0-2]", comp: RankListTopPlayer, type: RankListTopPlayer })
  topPlayers: RankListTopPlayer[];
  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.self_item") selfItem: Node;
  @ncg({ path: "window.self_item.rank_list_item", comp: RankListItem, type: RankListItem })
  ownRow: RankListItem;
  @ncg("window.self") selfGuild: Node;
  @ncg({ path: "window.self.guild_rank_list_item", comp: GuildRankListItem, type: GuildRankListItem })
  ownGuildRow: GuildRankListItem;
  /** Shown instead of the list until it is filled. */
  @ncg("window.none") none: Node;
  @ncg({ path: `${TOGGLES_PATH}.Toggle1`, type: "Toggle" }) firstToggle: Toggle;
  declare rankItemPrefab: Prefab;
  declare guildRankItemPrefab: Prefab;
  private tab = Tab.Progress;
  private openCount = 0;

  override onShow() {
    GALog.ga("c_ranking", { count: this.openCount++ });
    this.firstToggle.setQuietly(true);
    this.showTab(Tab.Progress);
  }

  @ccg([
    { node: `${TOGGLES_PATH}.Toggle1`, customEventData: Tab.Progress },
    { node: `${TOGGLES_PATH}.Toggle2`, customEventData: Tab.Guild },
  ])
  onClickTab(_event: unknown, tab: Tab) {
    if (tab !== this.tab) this.showTab(tab);
  }

  @ccg("window.bottom_bg.location")
  onClickLocation() {
    const ranks = GameDataRankList;
    const ownIndex = this.tab === Tab.Progress ? ranks._selfIdx : ranks._selfGuildIdx;
    this.list.scrollToIndexItem(Math.max(0, ownIndex - FIRST_LISTED_RANK));
  }

  @ccg("window.help")
  onClickHelp() {
    openWindow("help_list_window", { title: "i18n_281", name: "Ranking1" });
  }

  @ccg("window.bottom_bg.close")
  onClickClose() {
    this.close();
  }

  private showTab(tab: Tab) {
    this.tab = tab;
    this.selfItem.active = tab === Tab.Progress;
    this.selfGuild.active = tab === Tab.Guild;
    if (tab === Tab.Progress) this.showPlayers();
    else this.showGuilds();
  }

  private showPlayers() {
    const { _selfIdx, _selfRankInfo } = GameDataRankList;
    const top = GameDataRankList.getTopPlayer();
    for (const [index, podium] of this.topPlayers.entries()) podium.initData(index, top[index]);
    this.fill(this.rankItemPrefab, GameDataRankList.getNormalPlayerList());
    if (_selfRankInfo) this.ownRow.updateView(_selfIdx - FIRST_LISTED_RANK, _selfRankInfo, _selfIdx);
  }

  private showGuilds() {
    const { _selfGuildIdx, _selfRankFpInfo } = GameDataRankList;
    const top = GameDataRankList.getTopGuild();
    for (const [index, podium] of this.topPlayers.entries()) podium.initFpData(index, top[index]);
    this.fill(this.guildRankItemPrefab, GameDataRankList.getNormalGuildList());
    this.ownGuildRow.updateView(_selfGuildIdx - FIRST_LISTED_RANK, _selfRankFpInfo, _selfGuildIdx);
  }

  private fill(prefab: Prefab, entries: readonly unknown[]) {
    this.list.setCellItemPrefab(prefab);
    this.list.clearCellList();
    this.list.createCellListByData(entries);
    this.none.active = false;
  }
}

export { RankListWindow as default };
