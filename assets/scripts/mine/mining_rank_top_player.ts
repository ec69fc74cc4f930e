import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { PodiumCard } from "#scripts/commons/ranks/podium_card";
import type { RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { miningPrizes } from "./mining_prizes";
import mining_rank_data from "./mining_rank_data";

/** One of the three players with the most points in the division. Empty if nobody has reached the rank. */
@component("mining_rank_top_player")
export class MiningRankTopPlayer extends PodiumCard<RunRankRow> {
  protected override readonly prizeSource = miningPrizes;
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MiningRewardStatus, this.showClaimStatus, this);
    Notifier.listen(GameEventType.MiningRoleShow, this.showGloop, this);
  }

  initData(row: RunRankRow | undefined, rank: number) {
    this.showSlot(row, rank);
    this.role.node.active = row !== undefined;
    this.showGloop();
  }

  protected override formatScore({ Score }: RunRankRow) {
    return `${Score}`;
  }

  /**
   * On the player's own card, lets them choose the gloop that represents them here. Other cards ignore taps.
   */
  @ccg("role")
  onClickGloop() {
    if (this.row?.isSelf) openWindow("mining_rank_role_window");
  }

  private showGloop() {
    const { row, role } = this;
    if (!row) return;
    const view = row.isSelf
      ? GameDataRole.getSelfViewRoleId(mining_rank_data.getShowRoleId())
      : GameDataRole.getViewRoleId(row.roleId || FIRST_GLOOP_ID, row.fashionId);
    showFigure(role, view, () => role.play("stand", { loop: true }));
  }
}
