import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleWing } from "#scripts/commons/heroes/personal_role_wing";
import { ViewSlot } from "#scripts/commons/heroes/view_slot";
import { getWingData } from "#scripts/commons/heroes/worn_wing";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { showLock } from "#scripts/global/widgets/show_lock";
import { openWindow } from "#scripts/global/windows/open_window";
import { checkUnlocked } from "./open_features";

interface ArtifactItem {
  initData(worn: { artifactId: number; awakenId: number }): void;
}

interface MountItem {
  initItem(shown: { data: { itemId: number; star?: number } }): void;
}

/** Type of the mounts that have stars. */
const SENIOR_MOUNT_TYPE = 2;

const { WEAPON_POS, ARMOR_POS, ARTIFACT, Wing, Mount } = SystemTargetType;

/** The player's equipment, and that of the gloop that leads the line-up. */
@component("personal_gear")
export class PersonalGear extends BaseComponent {
  @ncg("weapon") weapon: Node;
  @ncg("armor") armor: Node;
  @ncg("artifact") artifact: Node;
  @ncg("artifact.item") artifactHolder: Node;
  @ncg({ path: "wing", comp: PersonalRoleWing, type: PersonalRoleWing }) wing: PersonalRoleWing;
  @ncg("mount") mount: Node;
  @ncg("mount.item") mountHolder: Node;
  /** Called when the gloop may look different: it may have other wings or another mount. */
  onAppearanceChanged = () => {};
  private artifactItem: ViewSlot<ArtifactItem>;
  private mountItem: ViewSlot<MountItem>;

  override onLoad() {
    super.onLoad();
    this.artifactItem = new ViewSlot(this.artifactHolder, "artifact_item");
    this.mountItem = new ViewSlot(this.mountHolder, "mount_item");
    Notifier.listen(GameEventType.GAME_DATA_EQUIP, this.updateEquipment, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, this.onLineupChanged, this);
    Notifier.listen(GameEventType.ROLE_ARTIFACT_UPDATE, () => this.updateArtifact(), this);
    Notifier.listen(GameEventType.AWAKEN_ARTIFACT_UPDATE, () => this.updateArtifact(), this);
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.updateWing, this);
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.updateWing, this);
    Notifier.listen(GameEventType.MOUNT_EQUIP_UPDATE, this.updateMount, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLocks, this);
  }

  override onEnable() {
    super.onEnable();
    this.updateEquipment();
    this.updateArtifact();
    this.updateWing();
    this.updateMount();
    this.updateLocks();
  }

  private get isShown() {
    return this.node.activeInHierarchy;
  }

  private get gloop() {
    return GameDataRole.getBattleRole();
  }

  private get mountId() {
    return GameDataPlayer.getGamePlayer().MountMgr.BattleMountId;
  }

  /**
   * Updates the equipment that belongs to the gloop that leads the line-up, because another gloop may lead
   * now.
   */
  private onLineupChanged() {
    this.updateArtifact();
    this.updateWing();
  }

  private updateEquipment() {
    if (!this.isShown) return;
    showItem(this.weapon, getFeature("gamedata_equip").getEquipWeapon());
    showItem(this.armor, getFeature("gamedata_equip").getEquipArmor());
  }

  private updateArtifact() {
    if (!this.isShown) return;
    this.artifact.active = Boolean(SystemInfo.Artifact);
    const { ArtifactId: artifactId, AwakenArtifact: awakenId = 0 } = this.gloop ?? {};
    const isWorn = artifactId && SystemLock.isUnlock(ARTIFACT);
    this.artifactItem.show(isWorn ? (item) => item.initData({ artifactId, awakenId }) : undefined);
  }

  private updateWing() {
    if (!this.isShown) return;
    this.wing.node.active = Boolean(SystemInfo.Wing);
    const isOpen = SystemLock.isUnlock(Wing);
    const data = isOpen ? getWingData(this.gloop?.ID ?? 0) : { isShowLock: true };
    this.wing.initItem({ data, clickCall: () => this.onClickWing() });
    if (isOpen) this.onAppearanceChanged();
  }

  private updateMount() {
    if (!this.isShown) return;
    this.mount.active = Boolean(SystemInfo.Mount);
    const { mountId } = this;
    const isOpen = getFeature("GameDataMount").isMountOPen();
    this.mountItem.show(
      isOpen && mountId ? (item) => item.initItem({ data: getMountItem(mountId) }) : undefined,
    );
    if (isOpen) this.onAppearanceChanged();
  }

  private updateLocks() {
    if (!this.isShown) return;
    showLock(this.weapon, !SystemLock.isUnlock(WEAPON_POS));
    showLock(this.armor, !SystemLock.isUnlock(ARMOR_POS));
    showLock(this.artifact, !SystemLock.isUnlock(ARTIFACT));
    showLock(this.mount, !getFeature("GameDataMount").isMountOPen());
    // Only redraw the wings if their lock has changed, because the figure is redrawn with them.
    if (this.wing.lock.active === SystemLock.isUnlock(Wing)) this.updateWing();
  }

  // Buttons

  @ccg("weapon")
  onClickWeapon() {
    if (checkUnlocked(WEAPON_POS)) openWindow("personal_equip_window", "weapon");
  }

  @ccg("armor")
  onClickArmor() {
    if (checkUnlocked(ARMOR_POS)) openWindow("personal_equip_window", "armor");
  }

  @ccg("artifact")
  onClickArtifact() {
    const { ID: gloopId, ArtifactId: artifactId, AwakenArtifact: awaken } = this.gloop ?? {};
    if (checkUnlocked(ARTIFACT)) openWindow("personal_artifact_window", { gloopId, artifactId, awaken });
  }

  private onClickWing() {
    if (checkUnlocked(Wing) && this.gloop) getFeature("GameDataWing").openWingWindow(this.gloop.ID);
  }

  @ccg("mount")
  onClickMount() {
    if (!SystemInfo.Mount) return;
    if (getFeature("GameDataMount").isMountOPen()) openWindow("personal_mount_window", this.mountId);
    else GF.showTip(SystemLock.getDesc(Mount));
  }
}

/** Shows an item in a slot. Without an item, the slot stays as it is. */
function showItem(slot: Node, itemId = 0) {
  if (!itemId) return;
  GF.setTexture(slot.getChildByName("quality"), GameDataGoods.getItemQualityPath(itemId));
  GF.setTexture(slot.getChildByName("icon"), GameDataGoods.getItemIconPath(itemId));
}

function getMountItem(itemId: number) {
  if (getFeature("GameDataMount").getMountType(itemId) !== SENIOR_MOUNT_TYPE) return { itemId };
  const star = GameDataPlayer.getGamePlayer().MountMgr.MountSkins.get(itemId)?.Level ?? 0;
  return { itemId, star };
}
