import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ChampionRankCell } from "#scripts/commons/ranks/champion_rank_cell";
import type { RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { runPrizes } from "./run_prizes";

/** A player in a division of the Rampage Championship. */
@component("run_championship_rank_cell")
export class RunChampionshipRankCell extends ChampionRankCell<RunRankRow> {
  static readonly resPath = "prefab/hall/activity/run_championship_rank/run_championship_rank_cell";

  protected override readonly prizeSource = runPrizes;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RUNCHAMPION_REWARD_UPDATE, this.showClaimStatus, this);
  }

  protected override formatScore({ Score }: RunRankRow) {
    return `${Score}M`;
  }
}
