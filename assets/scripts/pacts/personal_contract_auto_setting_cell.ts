import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { getPropName } from "#scripts/commons/goods/bonus_texts";
import type { AutoAttr } from "./gamedata_contract";
import { getGradeText } from "./grade_text";

/** Part of the condition that stops auto-sign: an attribute with a checkbox, or the minimum grade. */
@component("personal_contract_auto_setting_cell")
export class PersonalContractAutoSettingCell extends BaseView {
  @ncg("btn_text.text:lab") text: Label;
  @ncg("btn_check") checkbox: Node;
  @ncg("btn_check.check") checkMark: Node;
  private entry: AutoAttr | undefined = undefined;
  private openChoices: (() => void) | undefined = undefined;

  get check() {
    return this.checkMark.active;
  }

  set check(on: boolean) {
    this.checkMark.active = on;
  }

  initAttr(entry: AutoAttr, choose: (idx: number) => void) {
    this.initParse();
    this.entry = entry;
    this.openChoices = () => choose(entry.idx);
    this.check = entry.check;
    this.text.text = entry.attr && getPropName(entry.attr);
  }

  /** Shows the grade. It has no checkbox, because auto-sign always needs a grade. */
  initQuality(gradeId: number, choose: () => void) {
    this.initParse();
    this.openChoices = choose;
    this.checkbox.active = false;
    this.text.text = getGradeText(gradeId);
  }

  @ccg("btn_check")
  onBtnCheck() {
    if (!this.entry) return;
    this.entry.check = !this.entry.check;
    this.check = this.entry.check;
  }

  @ccg("btn_text")
  onBtnText() {
    this.openChoices?.();
  }
}
