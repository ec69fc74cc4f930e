import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { type CityMarch, GVGCityMarchType } from "./gvg_city_data";

const TITLES: Record<GVGCityMarchType, { text: string; color: string }> = {
  [GVGCityMarchType.Attack]: { text: "i18n_9916", color: "#ff5e4d" },
  [GVGCityMarchType.Defend]: { text: "i18n_9917", color: "#6bff7c" },
  [GVGCityMarchType.Fighting]: { text: "i18n_12403", color: "#fdd132" },
};

interface MarchSection {
  type: GVGCityMarchType;
  onMarchClick(type: GVGCityMarchType): void;
  onGetMarchByIdx(type: GVGCityMarchType): readonly CityMarch[];
}

/** List of a city's attackers, defenders or fights. */
@component("gvg_city_details_march_item")
export class GvgCityDetailsMarchItem extends BaseComponent {
  static override readonly values = ["playerCell", "fightCell"];

  @ncg({ path: "attr_bg_1.title", type: "Label" }) title: Label;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg("none") none: Node;
  declare playerCell: Prefab;
  declare fightCell: Prefab;
  private section?: MarchSection;
  private shownArmies = "";

  initView(section: MarchSection) {
    this.section = section;
    this.shownArmies = "";
    const { text, color } = TITLES[section.type];
    this.title.text = text;
    this.title.color = color;
    const isFight = section.type === GVGCityMarchType.Fighting;
    this.list.setCellItemPrefab(isFight ? this.fightCell : this.playerCell);
    if (isFight) this.list.spacing = 0;
    this.scheduleOnce(this.refresh);
  }

  refresh() {
    const marches = this.section?.onGetMarchByIdx(this.section.type) ?? [];
    this.none.active = marches.length === 0;
    const armies = marches.map(({ pIds }) => pIds.join()).join(";");
    // Don't rebuild an unchanged list: updates arrive constantly during a war, so the list would flicker.
    if (armies === this.shownArmies) return;
    this.shownArmies = armies;
    this.list.createCellListByData(marches, true);
  }

  @ccg("attr_bg_1.btn_fight")
  onClickFight() {
    this.section?.onMarchClick(this.section.type);
  }
}
