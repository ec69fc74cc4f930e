import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { mayAffectItem } from "#scripts/global/items/item_change";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWing } from "./gamedata_wing";
import { WingDetailItem } from "./wing_detail_item";
import { WingSkillInfoItem } from "./wing_skill_info_item";

const BOARD_PATH = "windowNode.middle_bg";

/**
 * Splits a level into the levels of finished periods and those of the current one. A wing's skills improve
 * after each period, which has `period` levels.
 */
export function splitLevel(level: number, period: number) {
  const before = level > 0 ? Math.floor((level - 1) / period) * period : 0;
  return { before, reached: level - before };
}

/** Details of a pair of wings: its effects, and the cost of its next level. */
@component("wing_detail_window")
export class WingDetailWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/wing/detail/wing_detail_window";
  static override readonly values = ["skillInfoItemPrefab"];

  override displayType = DisplayType.FullCover;
  override mask = 204;
  override autoRelease = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.wing_item", comp: WingDetailItem, type: WingDetailItem })
  wingItemView: WingDetailItem;
  @ncg(`${BOARD_PATH}.ScrollView.view.content`) skillList: Node;
  @ncg(`${BOARD_PATH}.none`) noSkills: Node;
  @ncg(`${BOARD_PATH}.skill_help_btn`) skillHelp: Node;
  @ncg(`${BOARD_PATH}.senior_skill`) seniorMark: Node;
  @ncg({ list: `${BOARD_PATH}.own_bg.prop[1-2]:lab` }) bonuses: Label[];
  @ncg("windowNode.upgrade") upgradeButton: Node;
  @ncg("windowNode.upgrade.face.title:lab") upgradeTitleLabel: Label;
  @ncg("windowNode.upgrade.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("windowNode.upgrade.face.cost.num:lab") costLabel: Label;
  @ncg("windowNode.upgrade.redpoint") redpoint: Node;
  @ncg("windowNode.max") maxMark: Node;
  @ncg({ path: "windowNode.progress_bg", type: "ProgressBar" }) progress: ProgressBar;
  @ncg({ list: "windowNode.progress_bg.num_bg[1-4]", type: "Sprite" }) dots: Sprite[];
  @ncg({ list: "windowNode.progress_bg.num_bg[1-4].num:lab" }) dotLabels: Label[];
  declare skillInfoItemPrefab: Prefab;
  private _groupId = 0;
  private _wingId = 0;
  private costItem = 0;
  private readonly _skillInfoComps: WingSkillInfoItem[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.updateContent, this);
    Notifier.listen(GameEventType.SELECT_ROLE_ITEM, this.updateContent, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, () => this.close(), this);
  }

  override onShow({ groupId }: { groupId: number }) {
    this._groupId = groupId;
    this.updateContent();
  }

  // Drawing

  private get row() {
    return GameDataWing.getWingCfg(this._wingId);
  }

  private updateContent() {
    const { _groupId: group } = this;
    if (!group) return;
    this._wingId = GameDataWing.getIdByGroupId(group);
    this.costItem = this.row?.DebrisID ?? 0;
    this.wingItemView.initData(group);
    this.updateSkillInfo();
    for (const [index, { add }] of GameDataWing.getOwnAdd(this._wingId).entries())
      if (this.bonuses[index]) this.bonuses[index].text = `+${Util.formatNumber(add)}%`;
    const level = GameDataWing.getWingLevel(group);
    const isHighest = level > 0 && level >= GameDataWing.getMaxLvl(group);
    this.maxMark.active = isHighest;
    this.upgradeButton.active = !isHighest;
    this.upgradeTitleLabel.text = this.upgradeText;
    if (!isHighest) this.updateItemNum();
    this.updateProgress(level);
  }

  private get upgradeText() {
    return GameDataWing.isHaveItem(this._groupId) ? "i18n_10420" : "i18n_18";
  }

  private updateSkillInfo() {
    const { _groupId: group } = this;
    const senior = GameDataWing.getSernorByWingGroupId(group);
    const seniorSkill = senior && GameDataWing.getSeniorCfgByGroupId(senior)?.Skill;
    const skills = GameDataWing.getSkills(this._wingId);
    const count = skills.length + (seniorSkill ? 1 : 0);
    this.seniorMark.active = Boolean(seniorSkill);
    this.skillHelp.active = count > 0;
    this.noSkills.active = count === 0;
    while (this._skillInfoComps.length < count) this._skillInfoComps.push(this.addSkill());
    for (const [index, item] of this._skillInfoComps.entries()) {
      item.setActive(index < count);
      if (index < skills.length) item.initData(group, skills[index]);
      else if (index < count) item.initSeniorData(group, seniorSkill as number);
    }
  }

  private addSkill() {
    const item = this.skillList.addChild(GF.instantiate(this.skillInfoItemPrefab));
    return GF.addScriptComponent(item, WingSkillInfoItem);
  }

  private get missingCount() {
    return (this.row?.CostCount ?? 0) - GameDataPlayer.getItemCount(this.costItem);
  }

  private updateItemNum() {
    const isReady = this.missingCount <= 0;
    GF.setTexture(this.costIcon, GF.getLocalItemPath(this.costItem));
    this.costLabel.text = `${Util.formatNumber(GameDataPlayer.getItemCount(this.costItem))}/${this.row?.CostCount}`;
    this.costLabel.color = isReady ? palette.white : palette.lack;
    this.redpoint.active = isReady;
    GF.setNodeGray(this.upgradeButton, !isReady);
  }

  private updateProgress(level: number) {
    const period = this.row?.ProgressPeriod ?? 5;
    const { before, reached } = splitLevel(level, period);
    this.progress.progress = Math.max(reached - 1, 0) / (period - 1);
    for (const [index, dot] of this.dots.entries()) {
      GF.setTexture(dot, GameDataWing.getProgressDotPath(reached > index));
      this.dotLabels[index].text = before + index + 1;
    }
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (!mayAffectItem(itemId, this.costItem) || this.maxMark.active) return;
    this.wingItemView.initData(this._groupId);
    this.updateItemNum();
  }

  // Click handlers

  @ccg("windowNode.left:but")
  onClickLeft() {
    this.onShow({ groupId: GameDataWing.getPre(this._groupId) });
  }

  @ccg("windowNode.right:but")
  onClickRight() {
    this.onShow({ groupId: GameDataWing.getNext(this._groupId) });
  }

  @ccg("windowNode.upgrade")
  onClickUpgrade() {
    if (!this._wingId) return;
    const { missingCount } = this;
    if (missingCount <= 0) void GameDataWing.upgrade(this._wingId);
    else
      GF.showTip(
        `i18n_10421(${missingCount},${GameDataWing.getWingName(this.costItem)},${this.upgradeText})`,
      );
  }

  @ccg("windowNode.btn_pub")
  onClickPub() {
    GameDataWing.tryOpenDrawWindow();
  }

  @ccg(`${BOARD_PATH}.skill_help_btn`)
  onClickSkillHelp() {
    openWindow("wing_skill_help_window", { groupId: this._groupId });
  }

  @ccg("windowNode.progress_bg.btn_num5")
  onSkillTipsBtnClick() {
    GF.showTip("i18n_10422");
  }

  @ccg("windowNode.close")
  onClickClose() {
    this.close();
  }
}
