import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GameGloop } from "#scripts/entity/roster_records";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GlobalDeviceAdapter } from "#scripts/global/definitions/global_device_adapter";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { GameDataLineup } from "./gamedata_lineup";
import { GameDataRole } from "./gamedata_role";
import { CARD_GLOOP_SPACE, fitFigure } from "./gloop_figure";
import { PersonalRoleStar } from "./personal_role_star";
import { ViewSlot } from "./view_slot";

export interface RosterEntry {
  /** ID of the gloop, which the player may not own. */
  ID: number;
  clickcb?: (gloopId: number) => void;
}

export interface ArtifactIcon {
  initData(worn: { ArtifactId: number; AwakenArtifact: number }): void;
}

/** Background of a gloop, by its quality. */
const backgroundColors: Record<string, string> = { A: "violet", S: "peach", SS: "rose", SSS: "sand" };

/** Maximum scale of a gloop. Tall ones are smaller. */
const MAX_SCALE = 0.6;

/** Name of the node that contains the items in the roster, the only list that marks a new gloop. */
const ROSTER_CELL_NAME = "personal_role_cell";

/** A gloop in a list: its name, its progress, and badges for what the player can do with it. */
@component("personal_role_item")
export class PersonalRoleItem extends BaseComponent {
  static readonly resPath = "prefab/hall/personal/role/personal_role_item";

  @ncg("card:spr") card: Sprite;
  @ncg("field:spr") field: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("select") select: Node;
  @ncg("role:ske") role: Skeleton;
  @ncg("wing:ske") wing: Skeleton;
  @ncg("battle") battle: Node;
  @ncg("quality:spr") quality: Sprite;
  @ncg("race:spr") race: Sprite;
  @ncg("redpoint") redpoint: Node;
  @ncg("artifact") artifact: Node;
  @ncg({ path: "star", comp: PersonalRoleStar, type: PersonalRoleStar }) star: PersonalRoleStar;
  @ncg("state.level:lab") level: Label;
  @ncg("state.none") notOwnedMark: Node;
  @ncg("state.activate:lab") activateLabel: Label;
  @ncg("state.break") breakable: Node;
  @ncg("state.fragment:lab") fragmentLabel: Label;

  roleId = 0;
  fragmentId = 0;
  clickcb: RosterEntry["clickcb"] = undefined;
  /** Whether the item is in the roster, where a new gloop is marked. */
  checkNew = false;
  /** Number of stars that was shown last. */
  private starLv = -1;
  private artifactIcon: ViewSlot<ArtifactIcon>;

  override onLoad() {
    super.onLoad();
    this.artifactIcon = new ViewSlot(this.artifact, "artifact_simple_item");
    Notifier.listen(GameEventType.SELECT_ROLE_ITEM, this.onSelected, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE, this.onGloopChanged, this);
    Notifier.listen(GameEventType.ROLE_STAR_UPDATE, this.onStarChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.ROLE_ARTIFACT_UPDATE, this.updateArtifact, this);
    Notifier.listen(GameEventType.AWAKEN_ARTIFACT_UPDATE, this.updateArtifact, this);
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.updateWing, this);
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.updateWing, this);
    Notifier.listen(GameEventType.ROLE_FASHION_UPDATE, this.onFashionChanged, this);
    Notifier.listen(GameEventType.ROLE_FASHION_UNLOCK, this.updateRedPoint, this);
  }

  override onEnable() {
    super.onEnable();
    if (this.roleId) this.updateUI();
  }

  initData({ ID, clickcb }: RosterEntry) {
    this.roleId = ID;
    this.clickcb = clickcb;
    this.checkNew = this.node.parent?.name === ROSTER_CELL_NAME;
    this.fragmentId = GameDataRole.getRoleFrammentId(ID);
    this.starLv = -1;
    this.updateUI();
    const row = GameDataRole.getRoleCfgDataById(ID);
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + row?.quality);
    GF.setTexture(this.field, `images/kit/inner_${backgroundColors[row?.quality ?? ""] ?? "sky"}`);
    this.race.node.active = Boolean(row?.race);
    if (row?.race) GF.setTexture(this.race, GameDataConst.RoleRacePath + row.race);
    this.updateRole();
    this.onSelected(GameDataRole.selectGloop);
  }

  @ccg("")
  onClickSelect() {
    if (this.select.active) return;
    if (this.checkNew && GameDataRole.newGloop) {
      GameDataRole.newGloop = 0;
      getFeature("gamedata_first_recharge").clearStorage();
      this.updateRedPoint();
    }
    Notifier.trigger(GameEventType.SELECT_ROLE_ITEM, this.roleId);
  }

  protected isInLineup() {
    return GameDataLineup.isInTroop(this.roleId);
  }

  // Events

  protected onSelected(id: number) {
    this.select.active = id === this.roleId;
  }

  private onGloopChanged(gloop?: { ID: number }) {
    if (this.roleId && (!gloop || gloop.ID === this.roleId)) this.updateUI();
  }

  private onStarChanged({ gloopId }: { gloopId: number }) {
    if (gloopId === this.roleId) this.updateStar();
  }

  private onFashionChanged({ gloopId }: { gloopId: number }) {
    if (gloopId === this.roleId) this.updateRole();
  }

  private onItemChanged(change?: { itemId: number }) {
    if (!this.roleId || !change) return;
    if (change.itemId === this.fragmentId) {
      this.updateUI();
      Notifier.trigger(GameEventType.ROLE_FRAGMENT_UPDATE, this.roleId);
    } else if (change.itemId === Const.ITEMS.Wangguan) this.checkBreak();
  }

  // Drawing

  protected updateUI() {
    const { configData, ownData } = GameDataRole.getRoleAllDataById(this.roleId);
    this.nameLabel.text = configData?.roleName ?? "";
    this.battle.active = this.isInLineup();
    this.updateArtifact();
    this.updateState(ownData);
    this.updateStar();
    this.updateRedPoint();
    this.updateWing();
  }

  /** Shows the level, or the fragments of a gloop that the player doesn't own. */
  private updateState(gloop: GameGloop | undefined) {
    const fragments = GameDataRole.getRoleFrammentCount(this.roleId);
    const needed = GameDataRole.getRoleSynthesisFragmentCount(this.roleId);
    const canActivate = !gloop && fragments >= needed;
    this.fragmentLabel.text = `${fragments}/${needed}`;
    this.fragmentLabel.node.active = !gloop && fragments > 0;
    this.notOwnedMark.active = !gloop && !canActivate;
    this.activateLabel.node.active = canActivate;
    this.level.text = `i18n_941(${gloop?.Level ?? 0})`;
    for (const part of [this.card, this.field, this.role, this.wing]) part.gray = !gloop;
    this.checkBreak();
  }

  /** If the gloop can break through to its next star, shows that in place of its level. */
  private checkBreak() {
    const isOwned = GameDataRole.getRoleOwnDataById(this.roleId) !== undefined;
    const isReady = isOwned && GameDataRole.canBreak(this.roleId);
    this.breakable.active = isReady;
    this.level.node.active = isOwned && !isReady;
  }

  private updateStar() {
    const star = GameDataRole.getCurrentStar(this.roleId);
    this.star.node.active = GameDataRole.isStarCapable(this.roleId);
    if (star === this.starLv) return;
    this.star.setStar(star, true, 0.8, 1.2);
    this.starLv = star;
    this.checkBreak();
  }

  private updateRedPoint() {
    const isNew = this.checkNew && GameDataRole.newGloop === this.roleId;
    this.redpoint.active = isNew || GameDataRole.isFashionUnlock(this.roleId);
  }

  private updateArtifact() {
    const gloop = GameDataRole.getRoleOwnDataById(this.roleId);
    const isOpen = SystemInfo.Artifact && core.SystemLock.isUnlock(SystemTargetType.ARTIFACT);
    this.artifactIcon.show(isOpen && gloop?.ArtifactId ? (icon) => icon.initData(gloop) : undefined);
  }

  private updateWing() {
    getFeature("GameDataWing").setWingSpine(this.wing, this.roleId);
  }

  private updateRole() {
    // Don't animate gloops in lists on weaker devices.
    this.role.paused = !GlobalDeviceAdapter.getConfig("$spineInListViewPlay");
    fitFigure(this.role, GameDataRole.getSelfViewRoleId(this.roleId), CARD_GLOOP_SPACE, MAX_SCALE);
  }
}

export { PersonalRoleItem as default };
