import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { writeName } from "#scripts/global/widgets/write_name";
import { openWindow } from "#scripts/global/windows/open_window";
import { wings } from "#scripts/personal/neighbours";
import { wornWing } from "#scripts/personal/worn_wing";
import { GameDataRole } from "#scripts/roster/gamedata_role";
import { showFigure } from "#scripts/roster/gloop_figure";
import { openPrize, shine, showHead, showMarks } from "./rank_prize";
import run_championship_rank_data from "./run_championship_rank_data";
import { runPrizes } from "./run_prizes";
import type { RunRankRow } from "./run_ranks";

const FIRST_GLOOP = 19010001;

/** One of the three best, as he looks. */
@component("run_championship_rank_top_player_item")
export class RunChampionshipRankTopPlayerItem extends BaseComponent {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") score: Label;
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;
  @ncg({ path: "wing", type: "Skeleton" }) wing: Skeleton;
  @ncg("box:spr") box: Sprite;
  @ncg("glow") glow: Node;
  @ncg("claimed") claimed: Node;
  @ncg("redpoint") redpoint: Node;
  private row: RunRankRow | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RUNCHAMPION_REWARD_UPDATE, this.showMarks, this);
    Notifier.listen(GameEventType.RUNCHAMPION_SHOWROLE_UPDATE, this.showGloop, this);
    shine(this.glow);
  }

  /** Nobody may have come so far. */
  updateData(row: RunRankRow | null | undefined) {
    this.row = row ?? undefined;
    if (row) this.score.text = `${row.Score}M`;
    const prize = run_championship_rank_data.getChampionShipRankReward((row?.idx ?? 0) + 1);
    if (prize?.BoxIcon) GF.setTexture(this.box, Const.BoxPath + prize.BoxIcon);
    this.showMarks();
    this.hideGloop();
    this.head.active = Boolean(row);
    if (!row) {
      this.nameLabel.text = "";
      return;
    }
    writeName(this.nameLabel, row.Name);
    showHead(runPrizes, this.head, row, row.gloopImg || row.Url, 0.62);
    this.showGloop();
  }

  @ccg("box:spr")
  onClick() {
    if (this.row) openPrize(runPrizes, this.row);
  }

  @ccg("role")
  onRoleClick() {
    if (this.row?.isSelf) openWindow("run_championship_rank_role_window", { pageType: 2 });
  }

  private showMarks() {
    showMarks(runPrizes, this, this.row);
  }

  private showGloop() {
    const { row, role } = this;
    if (!row) return;
    const { view, wing, seniorWing } = row.isSelf ? ownLook() : lookOf(row);
    showFigure(role, view, () => {
      role.enabled = true;
      role.play("stand", { loop: true });
    });
    wings()?.setOhterPlayerWingSpine(this.wing, wing, seniorWing);
  }

  /** Also what still loads. */
  private hideGloop() {
    GF.setSpineData(this.role, undefined);
    this.role.enabled = false;
    wings()?.setOhterPlayerWingSpine(this.wing, 0);
  }
}

/** The player may have chosen another gloop since the list came, or dressed it anew. */
function ownLook() {
  const gloop = run_championship_rank_data.getShowRoleId();
  const { group, seniorId } = wornWing(gloop);
  return { view: GameDataRole.getSelfViewRoleId(gloop), wing: group, seniorWing: seniorId };
}

const lookOf = ({ roleId, fashionId, wingGroupId, seniorWingId }: RunRankRow) => ({
  view: GameDataRole.getViewRoleId(roleId || FIRST_GLOOP, fashionId),
  wing: wingGroupId,
  seniorWing: seniorWingId,
});
