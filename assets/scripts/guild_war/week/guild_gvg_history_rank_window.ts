import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataGVG } from "../gamedata_gvg";
import { GvgRankGuildCell, GvgRankPlayerCell } from "../gvg_rank_cells";
import { GvgRankType } from "../gvg_ranking";

const { GvgHistoryGuildRank, GvgHistoryPlayerRank } = GvgRankType;

/** Results of the last war, for guilds or for players. */
@component("guild_gvg_history_rank_window")
export class GuildGvgHistoryRankWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/rank/gvg_history_rank_window";
  static override readonly values = ["gvg_rank_player_cell", "gvg_rank_guild_cell"];

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg({ path: "bg.bg.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "bg.Layout.txt", type: "Label" }) title: Label;
  declare gvg_rank_player_cell: Prefab;
  declare gvg_rank_guild_cell: Prefab;

  override onShow({ guildRank }: { guildRank: GvgRankType }) {
    const isPlayers = guildRank === GvgHistoryPlayerRank;
    GvgRankPlayerCell.rankType = GvgHistoryPlayerRank;
    GvgRankGuildCell.rankType = GvgHistoryGuildRank;
    this.list.setCellItemPrefab(isPlayers ? this.gvg_rank_player_cell : this.gvg_rank_guild_cell);
    this.list.clearCellList();
    void this.showRanks(guildRank);
  }

  private async showRanks(guildRank: GvgRankType) {
    const ranks = await GameDataGVG.c2sGVGGetLastTimeRank(guildRank);
    if (!this.isAlive) return;
    const { WarID } = GameDataGVG.GvgSettlementData ?? {};
    if (WarID) this.title.text = `i18n_12382(${WarID})`;
    if (ranks?.size) this.list.createCellListByData([...ranks.values()]);
  }

  @ccg("bg.close")
  onClickClose() {
    this.close();
  }
}
