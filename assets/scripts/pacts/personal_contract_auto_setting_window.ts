import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getPropName } from "#scripts/commons/goods/bonus_texts";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonLabBtnContainer } from "#scripts/global/widgets/common_labBtn_container";
import { PopUp } from "#scripts/global/windows/pop_up";
import { type AutoAttr, Contract } from "./gamedata_contract";
import { getGradeText } from "./grade_text";
import { PersonalContractAutoSettingCell } from "./personal_contract_auto_setting_cell";

const ATTR_COUNT = 3;

interface Choice {
  text: string;
  choose(): void;
}

/**
 * Lets the player choose the attributes and the grade at which auto-sign stops. They are only saved when it
 * starts.
 */
@component("personal_contract_auto_setting_window")
export class PersonalContractAutoSettingWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/contract/personal_contract_auto_setting_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg({
    list: "window.attr[1-3]",
    comp: PersonalContractAutoSettingCell,
    type: PersonalContractAutoSettingCell,
  })
  attrRows: PersonalContractAutoSettingCell[];
  @ncg({
    path: "window.quality",
    comp: PersonalContractAutoSettingCell,
    type: PersonalContractAutoSettingCell,
  })
  qualityRow: PersonalContractAutoSettingCell;
  @ncg("window.choices") choices: Node;
  @ncg({ path: "window.choices.list", type: "common_labBtn_container" }) choiceList: CommonLabBtnContainer;
  private pIdx = 1;
  private qualityId = 0;
  private attrs: AutoAttr[] = [];

  override onShow({ pIdx }: { pIdx: number }) {
    const storedSettings = Contract.getAutoRefineCfg(pIdx);
    // Drop attributes that the page no longer offers. Auto-sign would wait for them until the material runs
    // out.
    const offered = Contract.getCanRineAttrs(pIdx).map(([attr]) => attr);
    const keptAttrs = storedSettings?.attrs.filter(({ attr }) => offered.includes(attr));
    this.pIdx = pIdx;
    this.qualityId = storedSettings?.qualityId ?? 0;
    this.attrs = Array.from({ length: ATTR_COUNT }, (_, idx) => ({
      ...(keptAttrs?.find((entry) => entry.idx === idx) ?? { idx, check: false, attr: "" }),
    }));
    this.closeChoices();
    this.showRows();
  }

  setAttr(row: number) {
    const attrs = Contract.getCanRineAttrs(this.pIdx).map(([attr]) => attr);
    this.showChoices(
      attrs.map((attr) => ({
        text: getPropName(attr),
        choose: () => {
          this.attrs[row].attr = attr;
        },
      })),
    );
  }

  setQuality() {
    const grades = Object.keys(Contract.ContractColorPoolConfigData.getAll()).map(Number);
    this.showChoices(
      grades.map((id) => ({
        text: getGradeText(id),
        choose: () => {
          this.qualityId = id;
        },
      })),
    );
  }

  @ccg("window.btn_ok")
  onBtnOk() {
    const { qualityId } = this;
    if (qualityId <= 0) return GF.showTip("i18n_935");
    const attrs = this.attrs.filter(({ check, attr }) => check && attr);
    Contract.beginAutoTask({ qualityId, attrs }, this.pIdx);
    this.close();
  }

  @ccg("window.choices")
  closeChoices() {
    this.choices.active = false;
  }

  private showRows() {
    for (const [index, row] of this.attrRows.entries())
      row.initAttr(this.attrs[index], (idx) => this.setAttr(idx));
    this.qualityRow.initQuality(this.qualityId, () => this.setQuality());
  }

  private showChoices(choices: Choice[]) {
    this.choices.active = true;
    this.choiceList.initView({
      list: choices.map(({ text, choose }) => ({
        initHandler: (button) => {
          const label = button.find("label:lab")?.getComponent<Label>("Label");
          if (label) label.text = text;
        },
        touchHandler: () => {
          choose();
          this.closeChoices();
          this.showRows();
        },
      })),
    });
  }
}
