import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { StarBonus } from "#scripts/commons/stars/star_bonus";
import { getCurrentAndNextStar } from "#scripts/commons/stars/star_facts";
import { StarSkill } from "#scripts/commons/stars/star_skill";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { mayAffectItem } from "#scripts/global/items/item_change";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GameDataWing } from "./gamedata_wing";

const ENOUGH_COLOR = "#39E005";
const TOO_FEW_COLOR = "#F72025";

/** The skill of a senior wing, and the cost of its next star. */
@component("personal_wing_senior_skill_view")
export class PersonalWingSeniorSkillView extends BaseView {
  static readonly resPath = "prefab/hall/wing/senior/personal_wing_senior_skill_view";

  @ncg({ path: "skill", comp: StarSkill, type: StarSkill }) skill: StarSkill;
  @ncg({ path: "attr", comp: StarBonus, type: StarBonus }) bonus: StarBonus;
  @ncg("cost") costTile: Node;
  @ncg({ path: "cost.quality", type: "Sprite" }) costQuality: Sprite;
  @ncg({ path: "cost.icon", type: "Sprite" }) costIcon: Sprite;
  @ncg("cost.count:lab") costLabel: Label;
  @ncg("btnUpgrade") upgradeButton: Node;
  @ncg("btnUpgrade.face.label:lab") upgradeTitleLabel: Label;
  @ncg("btnUpgrade.redpoint") redpoint: Node;
  @ncg("maxLevel") maxLevel: Node;
  private groupId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(
      GameEventType.GAME_DATA_USER,
      ({ itemId }) => mayAffectItem(itemId, this.price?.itemId) && this.updatePrice(),
      this,
    );
  }

  initData(seniorGroupId: number) {
    this.initParse();
    this.groupId = seniorGroupId;
    const rows = GameDataWing.getSeniorDataByGroupId(seniorGroupId);
    if (rows.length === 0) return;
    const star = GameDataWing.getSeniorWingLevel(seniorGroupId);
    this.skill.show(rows, star);
    this.bonus.show(getCurrentAndNextStar(rows, star));
    this.updatePrice();
  }

  /** Price of the next star; undefined after the last one. */
  private get price() {
    return parseItems(GameDataWing.getNextSeniorRow(this.groupId)?.UpgradeItem ?? "")[0];
  }

  private updatePrice() {
    const { price, groupId } = this;
    this.maxLevel.active = !price;
    for (const part of [this.costTile, this.upgradeButton]) part.active = price !== undefined;
    if (!price) return;
    const ownedCount = GameDataPlayer.getItemCount(price.itemId);
    const isReady = GameDataWing.canGainStar(groupId);
    this.upgradeTitleLabel.text = GameDataWing.getSeniorWingLevel(groupId) > 0 ? "i18n_10420" : "i18n_18";
    this.redpoint.active = isReady;
    GF.setNodeGray(this.upgradeButton, !isReady);
    GF.setTexture(this.costQuality, GameDataWing.getItemQualityPath(price.itemId));
    GF.setTexture(this.costIcon, GameDataWing.getItemIconPath(price.itemId));
    this.costLabel.text = `${ownedCount}/${price.count}`;
    this.costLabel.color = isReady ? ENOUGH_COLOR : TOO_FEW_COLOR;
  }

  /** Buys the next star. For a locked wing, requests the first star, which unlocks it. */
  @ccg("btnUpgrade")
  async onBtnUpgradeClick() {
    const { groupId: seniorGroupId } = this;
    if (!GameDataWing.canGainStar(seniorGroupId)) return GF.showTip("i18n_11827");
    const SeniorWingId = GameDataWing.getIdBySeniorGroupId(seniorGroupId);
    const response = await sendRequestOnce("SeniorWingUpgrade", { SeniorWingId });
    if (response?.Code !== 0 || !this.isAlive) return;
    this.initData(this.groupId);
    openWindow("personal_wing_senior_pop_window", { seniorGroupId });
  }

  @ccg("skill.name.magnifier:but")
  onClickMagnifierBtn() {
    openWindow("wing_senior_skill_preview_window", { groupId: this.groupId });
  }
}
