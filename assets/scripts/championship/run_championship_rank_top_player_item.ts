import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { getWornWing } from "#scripts/commons/heroes/worn_wing";
import { PodiumCard } from "#scripts/commons/ranks/podium_card";
import type { RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import run_championship_rank_data from "./run_championship_rank_data";
import { runPrizes } from "./run_prizes";

/** One of the top three players, with the gloop that they have chosen and its wings. */
@component("run_championship_rank_top_player_item")
export class RunChampionshipRankTopPlayerItem extends PodiumCard<RunRankRow> {
  protected override readonly prizeSource = runPrizes;
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;
  @ncg({ path: "wing", type: "Skeleton" }) wing: Skeleton;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RUNCHAMPION_REWARD_UPDATE, this.showClaimStatus, this);
    Notifier.listen(GameEventType.RUNCHAMPION_SHOWROLE_UPDATE, this.showGloop, this);
  }

  updateData(row: RunRankRow | null | undefined) {
    this.showSlot(row ?? undefined, (row?.idx ?? 0) + 1);
    this.hideGloop();
    this.showGloop();
  }

  protected override formatScore({ Score }: RunRankRow) {
    return `${Score}M`;
  }

  @ccg("role")
  onRoleClick() {
    if (this.row?.isSelf) openWindow("run_championship_rank_role_window", { pageType: 2 });
  }

  private showGloop() {
    const { row, role } = this;
    if (!row) return;
    const { view, wing, seniorWing } = row.isSelf ? getOwnAppearance() : getAppearance(row);
    showFigure(role, view, () => {
      role.enabled = true;
      role.play("stand", { loop: true });
    });
    getFeature("GameDataWing").setOhterPlayerWingSpine(this.wing, wing, seniorWing);
  }

  /** Hides the figure and the wings, and cancels those that are still loading. */
  private hideGloop() {
    GF.setSpineData(this.role, undefined);
    this.role.enabled = false;
    getFeature("GameDataWing").setOhterPlayerWingSpine(this.wing, 0);
  }
}

/** Returns the appearance of the player's gloop, which may have changed since the ranking arrived. */
function getOwnAppearance() {
  const gloop = run_championship_rank_data.getShowRoleId();
  const { group, seniorId } = getWornWing(gloop);
  return { view: GameDataRole.getSelfViewRoleId(gloop), wing: group, seniorWing: seniorId };
}

const getAppearance = ({ roleId, fashionId, wingGroupId, seniorWingId }: RunRankRow) => ({
  view: GameDataRole.getViewRoleId(roleId || FIRST_GLOOP_ID, fashionId),
  wing: wingGroupId,
  seniorWing: seniorWingId,
});
