import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { PersonalRoleAction } from "#scripts/commons/heroes/personal_role_action";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GloopCenter } from "./gloop_center";
import { GloopGear } from "./gloop_gear";
import { GloopLevelPanel } from "./gloop_level_panel";
import { getGloopSource, openGloopSource } from "./obtain_gloop";
import { findUnlockedSkill } from "./skill_unlocks";

const GLOOPS_PER_ROW = 3;
const QUALITY_X = -116;
const SKILL_NOTICE_WINDOW = "personal_role_skill_unlock";

const getMainLineupText = () => String(GameDataLineup.getLineByType(AppConst.MainFieldType));

interface RosterOptions {
  /**
   * The gloop to select. Defaults to the last selected one, and at first to the one that leads the line-up.
   */
  gloopId?: number;
}

/**
 * The roster of all gloops, owned or not, with the selected one in full size and the buttons to improve it.
 */
@component("personal_role_window")
export class PersonalRoleWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_window";

  override displayType = DisplayType.FullCover;
  override autoRelease = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.top.ribbon.title:lab") nameLabel: Label;
  @ncg("windowNode.stage.role:ske") role: Skeleton;
  @ncg({ path: "windowNode.stage.role:ske", comp: PersonalRoleAction, type: PersonalRoleAction })
  action: PersonalRoleAction;
  @ncg("windowNode.stage.wing_spine:ske") wingSpine: Skeleton;
  @ncg("windowNode.stage.quality:spr") quality: Sprite;
  @ncg("windowNode.stage.race:spr") race: Sprite;
  @ncg({ path: "windowNode.stage.star", comp: PersonalRoleStar, type: PersonalRoleStar })
  star: PersonalRoleStar;
  @ncg({ path: "windowNode.stage.items.cost", comp: CommonItemView, type: CommonItemView })
  cost: CommonItemView;
  @ncg({
    path: "windowNode.stage.items.crown",
    comp: CommonItemView,
    params: { itemId: Const.ITEMS.Wangguan },
    type: CommonItemView,
  })
  crown: CommonItemView;
  @ncg({ path: "windowNode.stage.items.fragment", comp: CommonItemView, type: CommonItemView })
  fragment: CommonItemView;
  @ncg("windowNode.stage.total:ric") totalBonusLabel: RichText;
  @ncg("windowNode.stage.bonds") bonds: Node;
  @ncg({ path: "windowNode.stage", comp: GloopGear, type: GloopGear }) gear: GloopGear;
  @ncg({ path: "windowNode", comp: GloopCenter, type: GloopCenter }) center: GloopCenter;
  @ncg({ path: "windowNode.sheet", comp: GloopLevelPanel, type: GloopLevelPanel })
  levelPanel: GloopLevelPanel;
  @ncg("windowNode.sheet.not_owned") notOwnedMark: Node;
  @ncg("windowNode.sheet.buttons.battle:but") battleButton: Button;
  @ncg("windowNode.sheet.buttons.battle:but.face.label:lab") battleLabel: Label;
  @ncg("windowNode.sheet.buttons.activate:but") activateButton: Button;
  @ncg("windowNode.sheet.buttons.get:but") obtainButton: Button;
  @ncg({ path: "windowNode.sheet.list", type: "common_table_view" }) list: CommonTableView;

  selectRoleId = 0;
  /** Whether a new skill is being shown. */
  openSkillUnlock = false;
  /** ID of the shown figure, which depends on the gloop's costume. */
  private viewRoleId = 0;
  /** The main line-up when the window opened, as text. */
  private lineupText = "";
  private gloopIds: readonly number[] = [];
  private wingPosition: Point = { x: 0, y: 0 };

  override onLoad() {
    super.onLoad();
    this.wingPosition = this.wingSpine.node.position;
    this.action.setRoleSpine(this.role);
    this.levelPanel.onFed = (before) => this.showNewSkill(before);
    showBadge(this.bonds.find("inner:but.redpoint") as Node, RedDotKey.HandbookRole);
    this.listenToGloops();

    this.gloopIds = GameDataRole.getALlRoles().filter((id) => !SystemInfo.hideBlops.includes(id));
    const rows = GF.getTableViewList(
      this.gloopIds.map((ID) => ({ ID })),
      GLOOPS_PER_ROW,
    );
    this.selectRoleId = GameDataRole.getBattleRole()?.ID ?? this.gloopIds[0];
    GameDataRole.selectGloop = this.selectRoleId;
    this.list.createCellListByData(rows);
    this.updateBonds();
  }

  private listenToGloops() {
    Notifier.listen(GameEventType.SELECT_ROLE_ITEM, this.selectRole, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE, this.onGloopChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, this.onLineupChanged, this);
    Notifier.listen(GameEventType.ROLE_FASHION_UPDATE, () => this.updateRole(), this);
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.updateRole, this);
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.updateRole, this);
    Notifier.listen(GameEventType.ROLE_STAR_UPDATE, this.onStarGained, this);
    Notifier.listen(GameEventType.ROLE_FRAGMENT_UPDATE, () => this.updateSelectedGloop(), this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateBonds, this);
    Notifier.listen(GameEventType.ON_SKILL_UNLOCK_WINDOW, (open) => this.onSkillNotice(open), this);
  }

  override onShow({ gloopId = this.selectRoleId }: RosterOptions = {}) {
    this.lineupText = getMainLineupText();
    // Trigger the event instead of calling `selectRole`, because the cards in the list listen to it, too.
    Notifier.trigger(GameEventType.SELECT_ROLE_ITEM, gloopId);
    this.updateTotalBonus();
    this.scheduleOnce(this.scrollToNewGloop, 0.5);
  }

  override onClose() {
    this.levelPanel.endPress();
  }

  private scrollToNewGloop() {
    const index = this.gloopIds.indexOf(GameDataRole.newGloop);
    if (index >= 0) this.list.scrollToIndexItem(Math.floor(index / GLOOPS_PER_ROW));
  }

  // Changes in the player's gloops

  private onGloopChanged(gloop?: { ID: number }) {
    // A gloop was added or removed. Don't rely on its card to report that, because the card may have been
    // scrolled out of the list.
    if (!gloop) return this.updateSelectedGloop();
    this.levelPanel.updateLevel();
    this.center.skills.updateLevel();
    this.updateRole();
  }

  /**
   * Closes the window after a change in the line-up. A new costume triggers the same event, but leaves it
   * open.
   */
  private onLineupChanged() {
    if (!this.center.showsCostumes || getMainLineupText() !== this.lineupText) this.close();
  }

  private onStarGained(gained: { gloopId: number; star: number }) {
    if (!this.isShow) return;
    this.updateSelectedGloop();
    openWindow("personal_role_promote_result_window", gained);
    this.updateTotalBonus();
  }

  private onSkillNotice(isOpen: boolean) {
    this.openSkillUnlock = isOpen;
  }

  /**
   * Shows the skill or bonus that the last step has unlocked, if any. Ends the press, because the window
   * covers the button.
   */
  private showNewSkill(levelBefore: number) {
    const level = GameDataRole.getRoleOwnDataById(this.selectRoleId)?.Level ?? 0;
    const data = findUnlockedSkill(this.selectRoleId, levelBefore, level);
    if (!data) return;
    this.levelPanel.endPress();
    Notifier.trigger(GameEventType.ON_SKILL_UNLOCK_WINDOW, true);
    openWindow(SKILL_NOTICE_WINDOW, { data, ID: this.selectRoleId });
  }

  // Drawing the selected gloop

  private selectRole(id: number) {
    this.selectRoleId = id;
    GameDataRole.selectGloop = id;
    this.center.showSkills();
    this.levelPanel.showGloop(id);
    this.updateSelectedGloop();
  }

  private updateSelectedGloop() {
    const id = this.selectRoleId;
    const { configData, ownData } = GameDataRole.getRoleAllDataById(id);
    this.nameLabel.text = configData?.roleName ?? "";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + GameDataRole.getQuality(id));
    this.race.node.active = Boolean(configData?.race);
    if (configData?.race) GF.setTexture(this.race, GameDataConst.RoleRacePath + configData.race);
    this.updateRole();
    this.star.setStar(GameDataRole.getCurrentStar(id));
    this.star.node.active = GameDataRole.isStarCapable(id);
    // Center the quality if there are no stars next to it.
    this.quality.node.x = this.star.node.active ? QUALITY_X : 0;

    this.cost.initParams({ itemId: GameDataRole.getCostItem(id) });
    const fragment = GameDataRole.getRoleFrammentId(id);
    this.fragment.node.active = fragment > 0;
    if (fragment) this.fragment.initParams({ itemId: fragment });

    this.levelPanel.updateLevel();
    this.updateButtons(ownData !== undefined);
    this.gear.showGloop(id);
    this.center.showGloop(id, ownData !== undefined);
  }

  private updateButtons(isOwned: boolean) {
    const id = this.selectRoleId;
    const needed = GameDataRole.getRoleSynthesisFragmentCount(id);
    const canActivate = !isOwned && GameDataRole.getRoleFrammentCount(id) >= needed;
    this.notOwnedMark.active = !isOwned;
    this.activateButton.node.active = canActivate;
    this.obtainButton.node.active = !isOwned && !canActivate;
    GF.setNodeGray(this.obtainButton.node, !getGloopSource(id), true);

    // Hide the button if there is more than one slot, because the line-up then has a window of its own.
    const hasSingleSlot = !SystemInfo.openMainLineMultRole || GameDataLineup.getSlotCount() <= 1;
    const isFighting = GameDataRole.getBattleRole()?.ID === id;
    this.battleButton.node.active = isOwned && hasSingleSlot;
    this.battleLabel.text = isFighting ? "i18n_72" : "i18n_63";
    this.battleButton.interactable = !isFighting;
  }

  /** Updates the wings, and the figure if it has changed. */
  private updateRole() {
    const viewRoleId = GameDataRole.getSelfViewRoleId(this.selectRoleId);
    getFeature("GameDataWing").setWingSpine(this.wingSpine, this.selectRoleId);
    const [x, y] = GameDataRole.getWingOffset(this.selectRoleId);
    this.wingSpine.node.position = { x: this.wingPosition.x + x, y: this.wingPosition.y + y };
    if (viewRoleId === this.viewRoleId) return;
    this.viewRoleId = viewRoleId;
    showFigure(this.role, viewRoleId);
  }

  private updateTotalBonus() {
    const bonus = Util.formatNumber(100 * GameDataRole.getPromoteTotalValue());
    this.totalBonusLabel.text = `i18n_952(${bonus})`;
  }

  private updateBonds() {
    this.bonds.active = Boolean(getFeature("GameDataHandbook").unlockRole);
  }

  // Buttons

  @ccg("windowNode.top.back:but")
  onClickClose() {
    this.close();
  }

  @ccg("windowNode.top.help:but")
  onClickHelp() {
    openWindow("help_list_window", { title: "i18n_281", name: "role" });
  }

  @ccg("windowNode.stage.role:ske.touch")
  onClickRole() {
    this.action.changeAction();
  }

  @ccg("windowNode.stage.race:spr")
  onClickRace() {
    const race = GameDataRole.getRoleCfgDataById(this.selectRoleId)?.race;
    if (race !== undefined) openWindow("role_race_tips", { race, pos: this.race.node.worldPosition });
  }

  @ccg("windowNode.stage.bonds.inner:but")
  onClickBonds() {
    if (getFeature("GameDataHandbook").unlockRole)
      openWindow("personal_role_handbook_overview", { gloopId: this.selectRoleId });
  }

  @ccg("windowNode.stage.troop.inner:but")
  onClickTroop() {
    GameDataLineup.showSelectWindow();
  }

  @ccg("windowNode.sheet.buttons.battle:but")
  onClickBattle() {
    GameDataRole.emBattleRole(this.selectRoleId);
  }

  @ccg("windowNode.sheet.buttons.break:but")
  onClickBreak() {
    if (!this.openSkillUnlock) openWindow("personal_role_promote_window", { gloopId: this.selectRoleId });
  }

  @ccg("windowNode.sheet.buttons.activate:but")
  async onClickActivate() {
    const gloopId = this.selectRoleId;
    const response = await sendRequestOnce("GloopActivate", { GloopId: gloopId });
    if (response?.Code === 0 && SystemInfo.gloopActivateWindow)
      openWindow("personal_role_activate_window", { gloopId });
  }

  @ccg("windowNode.sheet.buttons.get:but")
  onClickGet() {
    openGloopSource(this.selectRoleId);
  }
}
