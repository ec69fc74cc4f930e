import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { FigurePages } from "#scripts/commons/stars/figure_pages";
import { MountConst } from "#scripts/commons/stars/mount_facts";
import { MountItem } from "#scripts/commons/stars/mount_item";
import { StarBonus } from "#scripts/commons/stars/star_bonus";
import { getCurrentAndNextStar } from "#scripts/commons/stars/star_facts";
import { StarSkill } from "#scripts/commons/stars/star_skill";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataMount, SeniorUpgrade } from "./gamedata_mount";
import { MountPageItem, PEDESTAL_POSITION } from "./mount_page_item";
import { RideButton } from "./ride_button";

/** Senior mounts, which have skills. The page shows one at a time. */
@component("personal_mount_senior_view")
export class PersonalMountSeniorView extends BaseView {
  static readonly resPath = "prefab/hall/mount/personal_mount_senior_view";
  private static seniorViewCmp: PersonalMountSeniorView | undefined = undefined;

  /** ID of the mount that the page shows, for the cells of its list. */
  static get MountId() {
    return PersonalMountSeniorView.seniorViewCmp?.mountId ?? 0;
  }

  @ncg({ path: "table_view.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "mountView", comp: FigurePages, type: FigurePages }) mounts: FigurePages;
  @ncg({ path: "mountView.btn_equip", comp: RideButton, type: RideButton }) rideButton: RideButton;
  @ncg("mountView.locked") locked: Node;
  @ncg("mountView.namebg.mount_name:lab") mountNameLabel: Label;
  @ncg("mountView.starContent") stars: Node;
  @ncg({ path: "mountView.type", type: "Sprite" }) type: Sprite;
  @ncg({ path: "infoContent.skill", comp: StarSkill, type: StarSkill }) skill: StarSkill;
  @ncg({ path: "infoContent.attr0", comp: StarBonus, type: StarBonus }) bonus: StarBonus;
  @ncg({ path: "upgrade.mount_item", comp: MountItem, type: MountItem }) cost: MountItem;
  @ncg("upgrade.btnUpgrade") upgradeButton: Node;
  @ncg("upgrade.btnUpgrade.face.label:lab") upgradeTitle: Label;
  @ncg("upgrade.btnUpgrade.redpoint") redpoint: Node;
  @ncg("upgrade.maxLevel:lab") maxLevel: Label;
  private mountId = 0;

  override onLoad() {
    super.onLoad();
    PersonalMountSeniorView.seniorViewCmp = this;
    Notifier.listen(GameEventType.MOUNT_SENIOR_VIEW_CHANGLE, this.onMountChange, this);
    Notifier.listen(GameEventType.MOUNT_SENNIOR_DATA_UPDATE, this.updateView, this);
    Notifier.listen(GameEventType.MOUNT_EQUIP_UPDATE, this.updateEquipState, this);
  }

  /** Sorts the mounts only once, so that none moves away while the player is tapping it. */
  override start() {
    super.start();
    const entries = GameDataMount.getMountSeniorSortList();
    const ridden = GameDataMount.MountMgr.BattleMountId;
    this.mounts.fill({
      ...PEDESTAL_POSITION,
      entries,
      draw: (figure, id) => GF.addScriptComponent(figure, MountPageItem).show(id),
      onTurned: (id) => this.showMount(id),
    });
    selectMount(entries.includes(ridden) ? ridden : entries[0]);
    this.list.clearCellList();
    this.list.createCellListByData(entries);
  }

  // Drawing

  private get ownedMount() {
    return GameDataMount.MountMgr.MountSkins.get(this.mountId);
  }

  /** Number of stars; 0 while the mount is locked. */
  private get star() {
    return this.ownedMount?.Level ?? 0;
  }

  private onMountChange({ mountId }: { mountId: number }) {
    if (mountId !== this.mountId) this.showMount(mountId);
  }

  private showMount(mountId: number) {
    this.mountId = mountId;
    this.updateView();
  }

  private updateView() {
    const { mountId, star } = this;
    if (!mountId) return;
    this.mounts.show(mountId);
    this.mountNameLabel.text = GameDataMount.getMountName(mountId) ?? "";
    for (const [index, starNode] of this.stars.children.entries()) GF.setNodeGray(starNode, index >= star);
    this.updateEquipState();
    const rows = ConfigLoad.SeniorMountConfigData.getCfgByGroup(mountId) ?? [];
    this.skill.show(rows, star);
    this.bonus.show(getCurrentAndNextStar(rows, star));
    this.updateUpgrade(getCurrentAndNextStar(rows, star).next?.UpgradeItem);
    const type = GameDataMount.getMountEquipType(mountId);
    this.type.node.active = type !== null;
    if (type !== null) GF.setTexture(this.type, MountConst.typePath + type);
  }

  private updateEquipState() {
    const isLocked = this.star === 0;
    this.locked.active = isLocked;
    this.rideButton.node.active = !isLocked;
    this.rideButton.show(this.mountId);
  }

  private updateUpgrade(price = "") {
    const [cost] = parseItems(price);
    this.maxLevel.node.active = !cost;
    this.cost.node.active = cost !== undefined;
    this.upgradeButton.active = cost !== undefined;
    if (!cost) return;
    const isReady = GameDataMount.isMountSeniorCanUpgrade(this.mountId) === SeniorUpgrade.Ready;
    this.upgradeTitle.text = this.star > 0 ? "i18n_11782" : "i18n_12237";
    this.redpoint.active = isReady;
    GF.setNodeGray(this.upgradeButton, !isReady);
    const count = this.ownedMount?.Count ?? 0;
    this.cost.initItem({ data: { itemId: cost.itemId, count, needCnt: cost.count } });
  }

  // Click handlers

  @ccg([
    { node: "mountView.btn_prev", customEventData: -1 },
    { node: "mountView.btn_next", customEventData: 1 },
  ])
  onClickTurn(_event: unknown, step: number) {
    const neighbor = this.mounts.getNeighbor(step);
    if (neighbor) selectMount(neighbor);
  }

  /**
   * Buys a star for the mount that was shown at the time of the tap, because the player may turn to another
   * mount before the response arrives. If the player has too few copies, shows where to get them.
   */
  @ccg("upgrade.btnUpgrade")
  async onBtnUpgradeClick() {
    const { mountId, star } = this;
    if (GameDataMount.isMountSeniorCanUpgrade(mountId) !== SeniorUpgrade.Ready) return goToSource(mountId);
    const response = await GameDataMount.c2sMountUpgrade(mountId);
    if (!response) return;
    if (response.Code)
      return Log.e(this._TAG, "the server rejected a star for mount", mountId, response.Code);
    openWindow("personal_mount_senior_pop_window", { mountId });
    if (star === 0) await GameDataMount.c2sMountEquip(mountId);
  }

  @ccg("infoContent.skill.name.magnifier:but")
  onClickMagnifierBtn() {
    openWindow("mount_senior_skill_preview_window", { mountId: this.mountId, mountStar: this.star });
  }
}

const selectMount = (mountId: number) =>
  Notifier.trigger(GameEventType.MOUNT_SENIOR_VIEW_CHANGLE, { mountId });

/** Opens the place where the mount can be obtained, if there is one. */
export function goToSource(mountId: number) {
  if (GameDataGoods.getItemConfig(mountId)?.goToSystem) Jump.goToItemGetWay(mountId);
  else GF.showTip("i18n_11827");
}
