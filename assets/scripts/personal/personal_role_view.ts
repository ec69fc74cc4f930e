import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FIGHTER_SLOTS } from "#scripts/game_data/rules/lineup_slots";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import "./personal_role_view_blop_cell";
import { checkUnlocked } from "./open_features";
import { PersonalGear } from "./personal_gear";
import "./personal_role_prop_cell";
import { RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import { getWornWing } from "#scripts/commons/heroes/worn_wing";
import { showLock } from "#scripts/global/widgets/show_lock";

const PROPS_PER_ROW = 2;
/** Scale of the gloop without a mount. */
const SCALE_ON_FOOT = 1.5;
/** Scale of the gloop on a mount. It is smaller, because the mount needs space as well. */
const SCALE_ON_MOUNT = 1;
/** Minimum space between the figure's head and the tabs at the page's upper edge. */
const MIN_HEAD_GAP = 14;

/** Line-up slots of the supporting gloops, which are shown in the second row. */
const SUPPORTER_SLOTS = [3, 4, 5];

const RECOMMENDATIONS_VIEW = "lineup_recommend_entrance";
const { ROLE_CHANGE, PROFICIENCY } = SystemTargetType;

/** Events that change the line-up, or the appearance of its gloops. */
const TEAM_EVENTS = [
  "GAME_DATA_ROLE",
  "GAME_DATA_ROLE_BATTLE",
  "ROLE_STAR_UPDATE",
  "ROLE_ARTIFACT_UPDATE",
  "AWAKEN_ARTIFACT_UPDATE",
  "ROLE_WING_UPDATE",
  "WING_SENNIOR_DATA_UPDATE",
] as const;

/**
 * First tab of the personal screen: the gloop that leads the line-up with its equipment, and the rest of the
 * line-up.
 */
@component("personal_role_view")
export class PersonalRoleView extends BaseView {
  static readonly resPath = "prefab/hall/personal/role/personal_role_view";

  @ncg("stage") stage: Node;
  @ncg("stage.role") ground: Node;
  @ncg("stage.role.figure") figureNode: Node;
  @ncg({ path: "stage.role.figure", comp: RoleWingMountComp, type: RoleWingMountComp })
  figure: RoleWingMountComp;
  @ncg({ path: "stage.equip", comp: PersonalGear, type: PersonalGear }) gear: PersonalGear;
  @ncg("stage.mastery") mastery: Node;
  @ncg("stage.troop") troop: Node;
  @ncg("stage.lineup_recommend") recommendations: Node;
  @ncg("sheet.ribbon.name:lab") nameLabel: Label;
  @ncg("sheet.head.who.level:lab") levelLabel: Label;
  @ncg("sheet.head.quality:spr") quality: Sprite;
  @ncg("sheet.head.race:spr") race: Sprite;
  @ncg({ path: "sheet.head.who.star.star", comp: PersonalRoleStar, type: PersonalRoleStar })
  star: PersonalRoleStar;
  @ncg("sheet.head.who.star") starRow: Node;
  @ncg({ path: "sheet.head.change", type: "Node" }) changeButton: Node;
  @ncg("sheet.head.prop.icon:spr") propIcon: Sprite;
  @ncg("sheet.team") team: Node;
  @ncg({ list: "sheet.team.places.place[1-6]" }) slotNodes: Node[];
  @ncg({ path: "sheet.team.list", type: "common_table_view" }) teamList: CommonTableView;
  @ncg("sheet.props") props: Node;
  @ncg({ path: "sheet.props.list", type: "common_table_view" }) propList: CommonTableView;

  override onLoad() {
    super.onLoad();
    this.gear.onAppearanceChanged = () => this.updateFigure();
    this.props.active = false;
    this.stage.on(NodeEvent.position, this.updateFigure, this);
    for (const event of TEAM_EVENTS)
      Notifier.listen(GameEventType[event] as EventName, this.updateGloop, this);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, this.updateSlots, this);
    Notifier.listen(GameEventType.GAME_DATA_PROP, this.updateProps, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLocks, this);
    const { weapon, armor, artifact, mount } = this.gear;
    const getBadge = (button: Node) => button.getChildByName("redpoint") as Node;
    showBadges({
      [RedDotKey.Weapon]: getBadge(weapon),
      [RedDotKey.Armor]: getBadge(armor),
      [RedDotKey.Artifact]: getBadge(artifact),
      [RedDotKey.Mount]: getBadge(mount),
      [RedDotKey.Upgrade]: getBadge(this.changeButton),
      [RedDotKey.PersonalMastery]: getBadge(this.mastery),
    });
    registerGuideTargets(this, { role_weapon: () => weapon, role_armor: () => armor });
    this.troop.active = Boolean(SystemInfo.openMainLineMultRole);
    GF.addScriptComponent(this.recommendations, RECOMMENDATIONS_VIEW);
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }

  override onEnable() {
    super.onEnable();
    this.updateGloop();
    this.updateLocks();
  }

  // Leading gloop

  private updateGloop() {
    const gloop = GameDataRole.getBattleRole();
    if (!gloop || !this.node.activeInHierarchy) return;
    const row = GameDataRole.getRoleCfgDataById(gloop.ID);
    this.levelLabel.text = `i18n_542 ${gloop.Level}`;
    this.nameLabel.text = row?.roleName ?? "";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + row?.quality);
    this.race.node.active = Boolean(row?.race);
    if (row?.race) GF.setTexture(this.race, GameDataConst.RoleRacePath + row.race);
    this.star.setStar(GameDataRole.getCurrentStar(gloop.ID));
    this.starRow.active = GameDataRole.isStarCapable(gloop.ID);
    this.updateFigure();
    this.updateTeam();
    this.updateProps();
  }

  private updateProps() {
    if (this.node.activeInHierarchy && this.props.active) this.propList.refreshCellList();
  }

  /** Shows the leading gloop with its wings and mount, but without its costume. */
  private updateFigure() {
    const roleId = GameDataRole.getBattleRole()?.ID;
    if (!roleId) return;
    const { group: WingGroupId, seniorId: SeniorWingId } = getWornWing(roleId);
    const mountId = GameDataPlayer.getGamePlayer().MountMgr.BattleMountId;
    this.figureNode.scale = mountId ? SCALE_ON_MOUNT : SCALE_ON_FOOT;
    const maxFigureHeight = this.node.height / 2 - this.stage.y - this.ground.y - MIN_HEAD_GAP;
    this.figure.setComp({ roleId, WingGroupId, mountId, SeniorWingId, availableHeight: maxFigureHeight });
  }

  private updateTeam() {
    const lineup = GameDataLineup.getLineByType(AppConst.MainFieldType);
    const getEntries = (slots: number[]) =>
      slots.flatMap((slot) => {
        const gloop = GameDataRole.getRoleOwnDataById(lineup[slot]);
        const mainPos = FIGHTER_SLOTS.includes(slot);
        return gloop ? [{ ID: gloop.ID, isCaptain: slot === 0, gloop, mainPos }] : [];
      });
    const rows = [getEntries(FIGHTER_SLOTS), getEntries(SUPPORTER_SLOTS)];
    this.teamList.createCellListByData(rows, true);
    for (const [slot, node] of this.slotNodes.entries()) {
      const row = Math.floor(slot / FIGHTER_SLOTS.length);
      node.active = slot % FIGHTER_SLOTS.length >= rows[row].length;
    }
    this.updateSlots();
  }

  /** Updates the locks on the slots. Doesn't rebuild the list, because that would restart its animations. */
  private updateSlots() {
    for (const [slot, node] of this.slotNodes.entries()) {
      const isOpen = slot < GameDataLineup.getSlotCount();
      (node.getChildByName("plus") as Node).active = isOpen;
      (node.getChildByName("lock") as Node).active = !isOpen;
    }
  }

  private updateLocks() {
    if (!this.node.activeInHierarchy) return;
    for (const [button, key] of [
      [this.changeButton, ROLE_CHANGE],
      [this.mastery, PROFICIENCY],
    ] as const) {
      const isLocked = !SystemLock.isUnlock(key);
      const lock = button.getChildByName("lock") as Node;
      GF.setNodeGray(button, isLocked, true);
      GF.setNodeGray(lock, false, true);
      showLock(button, isLocked);
    }
  }

  // Buttons

  @ccg("sheet.head.change")
  onClickChange() {
    if (checkUnlocked(ROLE_CHANGE)) openWindow("personal_role_window");
  }

  /** Switches the panel between the line-up and the player's properties. */
  @ccg("sheet.head.prop")
  onClickProp() {
    this.props.active = !this.props.active;
    this.team.active = !this.props.active;
    GF.setTexture(this.propIcon, `images/icon/${this.team.active ? "notes" : "line_up"}`);
    if (!this.props.active) return this.propList.clearCellList();
    const entries = Object.entries(GameDataConst.FightBaseProp).flatMap(([prop, { showInRoleView }]) =>
      showInRoleView ? [{ prop }] : [],
    );
    this.propList.createCellListByData(GF.getTableViewList(entries, PROPS_PER_ROW));
  }

  @ccg(
    [...FIGHTER_SLOTS, ...SUPPORTER_SLOTS].map((slot) => ({
      node: `sheet.team.places.place${slot + 1}`,
      customEventData: slot,
    })),
  )
  onClickSlot(_event: unknown, slot: number) {
    if (slot < GameDataLineup.getSlotCount()) GameDataLineup.showSelectWindow();
    else GF.showTip(GameDataLineup.getLockText(slot));
  }

  @ccg("stage.mastery")
  onClickMastery() {
    if (checkUnlocked(PROFICIENCY)) openWindow("personal_mastery_window");
  }

  @ccg("sheet.head.race:spr")
  onClickRace() {
    const id = GameDataRole.getBattleRole()?.ID ?? 0;
    const race = GameDataRole.getRoleCfgDataById(id)?.race;
    if (race !== undefined) openWindow("role_race_tips", { race, pos: this.race.node.worldPosition });
  }

  @ccg("stage.troop.inner:but")
  onClickTroop() {
    GameDataLineup.showSelectWindow();
  }
}
