import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { writeName } from "#scripts/global/widgets/write_name";
import { openWindow } from "#scripts/global/windows/open_window";
import { type DressedGloop, RoleWingMountComp } from "#scripts/personal/role_wing_mount_comp";
import { wornWing } from "#scripts/personal/worn_wing";
import { progressPrizes } from "./progress_prizes";
import { openPrize, shine, showHead, showMarks } from "./rank_prize";
import { type ProgressRow, ServerChallengeData } from "./server_challenge_data";

const FIRST_GLOOP = 19010001;
/** Riders are as high as two: they step back a little. */
const RIDING = 0.74;

/** One of the three who have come furthest. */
@component("progress_champion_top_player")
export class ProgressChampionTopPlayer extends BaseComponent {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") score: Label;
  @ncg("figure") gloop: Node;
  @ncg({ path: "figure.role", comp: RoleWingMountComp, type: RoleWingMountComp }) figure: RoleWingMountComp;
  @ncg("choose") choose: Node;
  @ncg("box:spr") box: Sprite;
  @ncg("glow") glow: Node;
  @ncg("claimed") claimed: Node;
  @ncg("redpoint") redpoint: Node;
  private row: ProgressRow | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.PROGRESS_CHAMPION_REWARD_STATUS_CHANGE, this.showMarks, this);
    shine(this.glow);
  }

  initData(row: ProgressRow | undefined, rank: number) {
    this.row = row;
    this.head.active = this.gloop.active = row !== undefined;
    this.choose.active = Boolean(row?.isSelf);
    this.score.text = row?.label ?? "";
    this.showMarks();
    const prize = progressPrizes.prizeOf(rank);
    if (prize?.BoxIcon) GF.setTexture(this.box, Const.BoxPath + prize.BoxIcon);
    if (!row) {
      this.nameLabel.text = "";
      return;
    }
    writeName(this.nameLabel, row.Name);
    showHead(progressPrizes, this.head, row, row.gloopImg || row.Url, 0.62);
    const gloop = row.isSelf ? ownLook() : lookOf(row);
    this.figure.node.scale = gloop.mountId ? RIDING : 1;
    this.figure.setComp(gloop);
  }

  @ccg("box:spr")
  onClickBox() {
    if (this.row) openPrize(progressPrizes, this.row);
  }

  @ccg("choose")
  onClickFigure() {
    if (this.row?.isSelf) openWindow("progress_champion_role_window");
  }

  private showMarks() {
    showMarks(progressPrizes, this, this.row);
  }
}

function ownLook(): DressedGloop {
  const roleId = ServerChallengeData.getShowRoleId();
  const { GloopManager, MountMgr } = GameDataPlayer.getGamePlayer();
  const { group, seniorId } = wornWing(roleId);
  return {
    roleId,
    fashion: GloopManager.get(roleId)?.FashionId,
    mountId: MountMgr.BattleMountId,
    WingGroupId: group,
    SeniorWingId: seniorId,
  };
}

const lookOf = (row: ProgressRow): DressedGloop => ({
  roleId: row.roleId || FIRST_GLOOP,
  fashion: row.fashionId,
  mountId: row.mountId,
  WingGroupId: row.wingGroupId,
  SeniorWingId: row.seniorWingId,
});
