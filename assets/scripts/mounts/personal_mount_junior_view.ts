import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { FigurePages } from "#scripts/commons/stars/figure_pages";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { MOUNT_LEVELS_PER_TIER } from "#scripts/game_data/rules/growth_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataMount } from "./gamedata_mount";
import { MountPageItem, PEDESTAL_POSITION } from "./mount_page_item";
import { RideButton } from "./ride_button";

/** The junior line. Players get its mounts one after the other, by feeding the one that they have. */
@component("personal_mount_junior_view")
export class PersonalMountJuniorView extends BaseView {
  static readonly resPath = "prefab/hall/mount/personal_mount_junior_view";

  @ncg({ path: "mountView", comp: FigurePages, type: FigurePages }) mounts: FigurePages;
  @ncg("mountView.locked") locked: Node;
  @ncg("mountView.namebg.mount_name:lab") mountNameLabel: Label;
  @ncg("mountView.tier:lab") tierLabel: Label;
  @ncg("mountView.bonus:lab") tierBonusLabel: Label;
  @ncg({ path: "mountView.onMount", comp: RideButton, type: RideButton }) onMount: RideButton;
  @ncg({ list: "stars.level_star_[1-10]:spr" }) levelStars: Sprite[];
  @ncg({ path: "progress", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("progress.text:lab") progressText: Label;
  @ncg("next") nextBlock: Node;
  @ncg({ list: ["cur.level:lab", "next.level:lab"] }) levelLabels: Label[];
  @ncg({ list: "cur.name[1-2]:lab" }) currentNameLabels: Label[];
  @ncg({ list: "cur.value[1-2]:lab" }) currentValueLabels: Label[];
  @ncg({ list: "next.name[1-2]:lab" }) nextNames: Label[];
  @ncg({ list: "next.value[1-2]:lab" }) nextValues: Label[];
  @ncg({ path: "btn_upgrade_once", type: "Button" }) upgradeButton: Button;
  @ncg("btn_upgrade_once.face.label:lab") upgradeTitleLabel: Label;
  @ncg("btn_upgrade_once.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("btn_upgrade_once.face.cost.cost:lab") costText: Label;
  @ncg("btn_upgrade_once.redpoint") redpoint: Node;
  @ncg("break") breakPart: Node;
  @ncg("max") maxLevelMark: Node;
  private mountId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MOUNT_JUNIOR_DATA_UPDATE, this.draw, this);
    Notifier.listen(GameEventType.MOUNT_EQUIP_UPDATE, this.drawMount, this);
    Notifier.listen(GameEventType.MOUNT_JUNIOR_VIEW_CHANGE, this.showCurrentMount, this);
    this.mounts.fill({
      ...PEDESTAL_POSITION,
      entries: getJuniorMounts(),
      draw: (figure, id) => GF.addScriptComponent(figure, MountPageItem).show(id, this.isReached(id)),
      onTurned: (id) => this.showMount(id),
    });
    this.showCurrentMount();
  }

  // Junior line

  private get tier() {
    return Math.max(GameDataMount.MountMgr.MountTier, 1);
  }

  private get level() {
    return Math.max(GameDataMount.MountMgr.MountLevel, 1);
  }

  private get row() {
    return ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(this.tier, this.level);
  }

  /** Total cost of the level; undefined at the end of the line. */
  private get price() {
    const { row } = this;
    return row?.isMaxLevel ? undefined : parseItems(row?.LevelExp || row?.RankExp || "")[0];
  }

  private isReached(mountId: number) {
    const [first] = ConfigLoad.BaseMountConfigData.getCfgByMountItemId(mountId) ?? [];
    return first !== undefined && first.Rank <= GameDataMount.MountMgr.MountTier;
  }

  // Drawing

  /** Shows the mount that is being fed. */
  private showCurrentMount() {
    this.showMount(GameDataMount.getNormalMountId(this.tier));
  }

  private showMount(mountId: number) {
    this.mountId = mountId;
    this.draw();
  }

  private draw() {
    this.drawMount();
    this.drawLevel();
    this.drawPrice();
  }

  private drawMount() {
    const { mountId } = this;
    const [firstRow] = ConfigLoad.BaseMountConfigData.getCfgByMountItemId(mountId) ?? [];
    const isReached = this.isReached(mountId);
    this.mounts.show(mountId);
    this.mountNameLabel.text = GameDataMount.getMountName(mountId) ?? "";
    this.tierLabel.text = `i18n_31470001(${firstRow?.Rank ?? 1})`;
    this.tierBonusLabel.text = GameDataMount.getStageAttribute(firstRow?.Rank ?? 1);
    this.locked.active = !isReached;
    this.onMount.node.active = isReached;
    this.onMount.show(mountId);
  }

  private drawLevel() {
    const { tier, level } = this;
    const isBreakthrough = level === MOUNT_LEVELS_PER_TIER;
    for (const [index, star] of this.levelStars.entries())
      GF.setTexture(star, `images/star/star_${index < level ? 1 : 0}`);
    this.levelLabels[0].text = `i18n_12330(${level})`;
    this.levelLabels[1].text = isBreakthrough ? `i18n_31470001(${tier + 1})` : `i18n_12330(${level + 1})`;
    showBonuses(
      this.currentNameLabels,
      this.currentValueLabels,
      GameDataMount.getLevelAttribute(tier, level),
    );
    const next = this.price ? GameDataMount.getLevelAttribute(tier, level + 1) : "";
    this.nextBlock.active = next !== "";
    showBonuses(this.nextNames, this.nextValues, next);
  }

  private drawPrice() {
    const { price, level } = this;
    const isBreakthrough = level === MOUNT_LEVELS_PER_TIER;
    this.maxLevelMark.active = !price;
    this.upgradeButton.node.active = price !== undefined;
    this.breakPart.active = isBreakthrough && price !== undefined;
    this.progress.progress = 1;
    this.progressText.text = "i18n_67";
    if (!price) return;
    const paidCount = Math.min(price.count, GameDataMount.MountMgr.MountLevelExp);
    this.progress.progress = paidCount / price.count;
    this.progressText.text = `${paidCount}/${price.count}`;
    this.upgradeButton.actionKey = price.itemId;
    this.upgradeTitleLabel.text = isBreakthrough ? "i18n_54" : "i18n_10420";
    GF.setTexture(this.costIcon, GF.getLocalItemPath(price.itemId));
    this.costText.text = `x${price.count - paidCount}`;
    this.redpoint.active = GameDataMount.isJuniorRed();
    GF.setNodeGray(this.upgradeButton.node, !this.canFeed);
  }

  /**
   * Whether the mount can be fed. This takes food, unless the price has fallen and the player has already
   * paid enough for the level.
   */
  private get canFeed() {
    return GameDataPlayer.getItemCount(this.price?.itemId ?? 0) > 0 || GameDataMount.isJuniorRed();
  }

  // Click handlers

  @ccg([
    { node: "mountView.btn_prev", customEventData: -1 },
    { node: "mountView.btn_next", customEventData: 1 },
  ])
  onClickTurn(_event: unknown, step: number) {
    const neighbor = this.mounts.getNeighbor(step);
    if (neighbor) this.showMount(neighbor);
  }

  /**
   * Feeds the mount as much of the level's price as the player has. Without any food, shows where to get it.
   */
  @ccg("btn_upgrade_once")
  onClickUpgrade() {
    const { price } = this;
    if (!price) return;
    if (!this.canFeed) GF.showObtainWay(price.itemId);
    else void GameDataMount.c2sNormalMountUpgrade();
  }

  @ccg("btn_senior")
  onClickSenior() {
    openWindow("personal_mount_window", GameDataMount.getMountSeniorSortList()[0]);
  }

  @ccg("btn_help")
  onClickHelp() {
    openWindow("welfares_help_window", { name: "Mount" });
  }
}

function getJuniorMounts() {
  const mounts: number[] = [];
  for (let id = GameDataMount.getNormalMountId(1); id; id = GameDataMount.getNormalMountId(mounts.length + 1))
    mounts.push(id);
  return mounts;
}

function showBonuses(
  names: Label[],
  values: Label[],
  bonus: ReturnType<typeof GameDataMount.getLevelAttribute>,
) {
  const [shownValues, shownNames] = bonus || [[], []];
  for (const [index, label] of names.entries()) label.text = shownNames[index] ?? "";
  for (const [index, label] of values.entries())
    label.text = shownValues[index] ? `+${shownValues[index]}` : "";
}
