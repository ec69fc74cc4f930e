import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { Const } from "#scripts/global/definitions/const2";
import { addRays } from "#scripts/global/widgets/rays";
import { PopUp } from "#scripts/global/windows/pop_up";
import run_championship_rank_data from "./run_championship_rank_data";

interface RecordOpening {
  score: number;
  isNew: boolean;
  closeCallback?(): void;
}

const MAX_GLOOP_SIZE = { width: 260, height: 190 };

/** Shows the player's longest distance of the season after a race, and whether it is a new record. */
@component("run_championship_newrecord_window")
export class RunChampionshipNewrecordWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/run_championship_rank/run_championship_newrecord_window";

  @ncg("window.record") record: Node;
  @ncg("window.over") over: Node;
  @ncg("window.stage.glow") glow: Node;
  @ncg({ path: "window.stage.role", type: "Skeleton" }) role: Skeleton;
  @ncg("window.score:lab") score: Label;

  override onShow({ score, isNew }: RecordOpening) {
    this.record.active = this.glow.active = isNew;
    this.over.active = !isNew;
    if (isNew) {
      addRays(this.glow);
      AudioHelper.playEffect(Const.Music.Complete);
    }
    this.score.text = `${score}M`;
    const [runner] = run_championship_rank_data.upRunRoles;
    const gloop = runner ?? run_championship_rank_data.getShowRoleId();
    fitFigure(this.role, GameDataRole.getSelfViewRoleId(gloop), MAX_GLOOP_SIZE, 1.3);
  }

  @ccg("window.sure:but")
  onClickSure() {
    this.close();
  }
}
