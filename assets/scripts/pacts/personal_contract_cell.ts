import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import { type Label, textStyle } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { formatPactBonus } from "#scripts/commons/goods/bonus_texts";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { Contract, isLocked, type SlotEntry } from "./gamedata_contract";
import { showRecommendation } from "./recommend_marks";

/**
 * Subtract a grade's ID from this to get its index in `QualityColor`. The best grade has the lowest ID, but
 * the highest index.
 */
const GRADE_COUNT_PLUS_ONE = 9;

/** Returns the font size for a text, which is smaller for longer ones. The length includes markup. */
function getFontSize({ length }: string) {
  if (length >= 160) return 18;
  return length >= 150 ? 20 : 22;
}

/** A slot of a pact, covered until it has an attribute. A tap locks or unlocks it. */
@component("personal_contract_cell")
export class PersonalContractCell extends CommonTableCell {
  @ncg({ path: "", type: "Button" }) button: Button;
  @ncg("covered:lab") emptyLabel: Label;
  @ncg("open") open: Node;
  @ncg("open.quality:spr") quality: Sprite;
  @ncg("open.attr:ric") attr: RichText;
  @ncg("open.sole") soleMark: Node;
  @ncg("open.recommend") recommendMarks: Node;
  @ncg("open.locked") lockedMark: Node;
  private slot: SlotEntry | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.CONTRACT_LOCK, this.showLock, this);
  }

  override updateView(_index: number, slot: SlotEntry, _view: CommonTableView) {
    this.initParse();
    this.slot = slot;
    const { attrData, activeTime } = slot;
    this.open.active = attrData !== undefined;
    this.emptyLabel.node.active = !attrData;
    if (attrData) this.showAttr(slot);
    else this.emptyLabel.text = `i18n_936(${activeTime})`;
  }

  @ccg("")
  onClick() {
    const { config, attrData } = this.slot ?? {};
    if (!config || !attrData) return;
    if (Contract.hasAutoTask() || Contract.isSigning) return Log.d(this._TAG, "the page is being signed");
    const page = config.ContractID;
    if (!isLocked(attrData) && Contract.getCanRefineCharacerCnt(page) <= 1) return GF.showTip("i18n_937");
    Contract.lockContract(page, String(config.ID));
  }

  private showAttr({ config, attrData, attrRatio, attrQuality }: SlotEntry) {
    if (!attrData || !attrQuality) return;
    const { attr } = attrData;
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + attrQuality.attrColor);
    const color = GameDataConst.QualityColor[GRADE_COUNT_PLUS_ONE - attrQuality.ID].color;
    const bonus = core.I18N.getCfgString(formatPactBonus(attrData));
    const text = withOutline(bonus, "#ffffff") + withOutline(`（${(100 * attrRatio).toFixed(0)}%）`, color);
    this.attr.style = textStyle({ size: getFontSize(text) }, this.attr.style);
    this.attr.text = text;
    this.soleMark.active = Contract.getSoleProps(config.ContractID).includes(attr);
    showRecommendation(
      this.recommendMarks,
      config.ContractID,
      attrQuality.isShowRecommend === 1 ? attr : undefined,
    );
    this.showLock();
  }

  private showLock() {
    const item = this.slot?.attrData;
    if (item) this.button.actionKey = this.lockedMark.active = isLocked(item);
  }
}
