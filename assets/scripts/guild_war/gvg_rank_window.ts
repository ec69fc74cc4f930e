import { component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { GameGVGGuild, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataGVG } from "./gamedata_gvg";
import { getOwnId } from "./gvg_data_prop";
import { GvgRankGuildCell, GvgRankPlayerCell } from "./gvg_rank_cells";
import { GvgRankType } from "./gvg_ranking";

enum Tab {
  Guilds = 0,
  Players = 1,
}

type Lists = [guilds: readonly GameGVGGuild[], players: readonly GameGVGPlayer[]];

interface RankOpening {
  guildRank: GvgRankType;
  /** Final rankings of guilds and players, for `GvgRankType.GvgSettlementRank`. */
  rank?: Lists;
}

/** Seconds between two updates of the ranking during a war. */
const UPDATE_SECONDS = 3;
const TOGGLES_PATH = "bg.TOP.togglebg.toggleContainer";

/** Rankings of the guilds and the players in a war. */
@component("gvg_rank_window")
export class GvgRankWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/rank/gvg_rank_window";
  static override readonly values = ["playerCell", "guildCell"];
  /** Final rankings by tab. */
  static RankMap: Lists = [[], []];

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ path: "bg.bg.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "bg.bg.Layout.txt", type: "Label" }) title: Label;
  @ncg({ path: "bg.gvg_rank_player_cell", comp: GvgRankPlayerCell, type: GvgRankPlayerCell })
  ownPlayer: GvgRankPlayerCell;
  @ncg({ path: "bg.gvg_rank_guild_cell", comp: GvgRankGuildCell, type: GvgRankGuildCell })
  ownGuild: GvgRankGuildCell;
  @ncg({ path: `${TOGGLES_PATH}.toggle0`, type: "Toggle" }) guildToggle: Toggle;
  declare playerCell: Prefab;
  declare guildCell: Prefab;
  private nType = GvgRankType.GvgBattleFieldRank;
  private showIndex = Tab.Guilds;

  override onShow({ guildRank, rank }: RankOpening) {
    this.nType = guildRank;
    GvgRankPlayerCell.rankType = guildRank;
    GvgRankGuildCell.rankType = guildRank;
    GvgRankWindow.RankMap = (guildRank === GvgRankType.GvgSettlementRank && rank) || [[], []];
    this.guildToggle.setQuietly(true);
    this.showTab(Tab.Guilds);
    this.schedule(this.updateRanks, UPDATE_SECONDS);
    Notifier.trigger(GameEventType.GVG_MAP_CAM, false);
  }

  override onClose() {
    super.onClose();
    Notifier.trigger(GameEventType.GVG_MAP_CAM, true);
    if (this.nType === GvgRankType.GvgSettlementRank) Notifier.trigger(GameEventType.GVG_EXIT_GVG);
  }

  @ccg([
    { node: `${TOGGLES_PATH}.toggle0`, customEventData: Tab.Guilds },
    { node: `${TOGGLES_PATH}.toggle1`, customEventData: Tab.Players },
  ])
  onClickToggle(_event: unknown, tab: Tab) {
    if (tab !== this.showIndex) this.showTab(tab);
  }

  @ccg("bg.close")
  onClickClose() {
    this.close();
  }

  private showTab(tab: Tab, keepsScrollPosition = false) {
    this.showIndex = tab;
    this.ownPlayer.node.active = false;
    this.ownGuild.node.active = false;
    if (tab === Tab.Players) this.showPlayers(keepsScrollPosition);
    else this.showGuilds(keepsScrollPosition);
  }

  private updateRanks() {
    if (this.isLive) this.showTab(this.showIndex, true);
  }

  private get isLive() {
    return this.nType === GvgRankType.GvgBattleFieldRank;
  }

  private showPlayers(keepsScrollPosition: boolean) {
    this.title.text = "i18n_12427";
    const players = this.isLive ? GameDataGVG.getGuildPlayerRank() : GvgRankWindow.RankMap[Tab.Players];
    const ownIndex = players.findIndex(({ PlayerId }) => PlayerId === getOwnId());
    this.fill(this.playerCell, players, ownIndex, this.ownPlayer, keepsScrollPosition);
  }

  private showGuilds(keepsScrollPosition: boolean) {
    const warId = GameDataGVG.getGvgMainData()?.WarID ?? 0;
    const shownId = ConfigLoad.GVGWarIdShowConfigData.getField(warId, "WarIdShow") ?? warId;
    this.title.text = `i18n_12382(${shownId})`;
    const guilds = this.isLive ? GameDataGVG.getGuildRank() : GvgRankWindow.RankMap[Tab.Guilds];
    const ownGuildId = getFeature("GuildManager").gameGuildInfo?.GuildId;
    const ownIndex = guilds.findIndex(({ GuildID }) => GuildID === ownGuildId);
    this.fill(this.guildCell, guilds, ownIndex, this.ownGuild, keepsScrollPosition);
  }

  /**
   * Fills the list, and scrolls to the player's own entry unless the scroll position is kept. That entry is
   * also pinned below the list.
   */
  private fill<Entry>(
    cell: Prefab,
    entries: readonly Entry[],
    ownIndex: number,
    pinned: { node: { active: boolean }; updateView(index: number, entry: Entry): void },
    keepsScrollPosition: boolean,
  ) {
    if (keepsScrollPosition) this.list.createCellListByData(entries, true);
    else {
      this.list.setCellItemPrefab(cell);
      this.list.clearCellList();
      this.list.createCellListByData(entries);
      this.list.scrollToIndexItem(Math.max(0, ownIndex));
    }
    pinned.node.active = ownIndex >= 0;
    if (ownIndex >= 0) pinned.updateView(ownIndex, entries[ownIndex]);
  }
}
