import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type DressedGloop, RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import { getWornWing } from "#scripts/commons/heroes/worn_wing";
import { PodiumCard } from "#scripts/commons/ranks/podium_card";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { progressPrizes } from "./progress_prizes";
import { type ProgressRow, ServerChallengeData } from "./server_challenge_data";

/** Scale of a gloop on a mount, because the two together are taller than a gloop on foot. */
const SCALE_ON_MOUNT = 0.74;

/** One of the top three players in the New Server Race. */
@component("progress_champion_top_player")
export class ProgressChampionTopPlayer extends PodiumCard<ProgressRow> {
  protected override readonly prizeSource = progressPrizes;
  @ncg("figure") gloop: Node;
  @ncg({ path: "figure.role", comp: RoleWingMountComp, type: RoleWingMountComp }) figure: RoleWingMountComp;
  @ncg("choose") choose: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.PROGRESS_CHAMPION_REWARD_STATUS_CHANGE, this.showClaimStatus, this);
  }

  initData(row: ProgressRow | undefined, rank: number) {
    this.showSlot(row, rank);
    this.gloop.active = row !== undefined;
    this.choose.active = Boolean(row?.isSelf);
    if (!row) return;
    const gloop = row.isSelf ? getOwnAppearance() : getAppearance(row);
    this.figure.node.scale = gloop.mountId ? SCALE_ON_MOUNT : 1;
    this.figure.setComp(gloop);
  }

  protected override formatScore({ label }: ProgressRow) {
    return label;
  }

  @ccg("choose")
  onClickFigure() {
    if (this.row?.isSelf) openWindow("progress_champion_role_window");
  }
}

function getOwnAppearance(): DressedGloop {
  const roleId = ServerChallengeData.getShowRoleId();
  const { GloopManager, MountMgr } = GameDataPlayer.getGamePlayer();
  const { group, seniorId } = getWornWing(roleId);
  return {
    roleId,
    fashion: GloopManager.get(roleId)?.FashionId,
    mountId: MountMgr.BattleMountId,
    WingGroupId: group,
    SeniorWingId: seniorId,
  };
}

const getAppearance = (row: ProgressRow): DressedGloop => ({
  roleId: row.roleId || FIRST_GLOOP_ID,
  fashion: row.fashionId,
  mountId: row.mountId,
  WingGroupId: row.wingGroupId,
  SeniorWingId: row.seniorWingId,
});
