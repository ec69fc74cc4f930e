import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { formatPropValue } from "#scripts/commons/goods/bonus_texts";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import type { socialScene } from "#scripts/game_data/gamedata_social";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

interface PropEntry {
  prop: string;
  scene: socialScene | undefined;
  value: number;
}

const LAST_INDEX = 999;

const getPropRow = (prop: string) => GameDataConst.FightBaseProp[prop];

@component("social_personal_prop_item")
export class SocialPersonalPropItem extends CommonTableCell {
  @ncg("prop:lab") propLabel: Label;
  @ncg("level:lab") valueLabel: Label;

  override updateView(_index: number, { prop, value }: PropEntry) {
    this.propLabel.text = getPropRow(prop)?.name ?? prop;
    this.valueLabel.text = formatPropValue(prop, value);
  }
}

/** The properties of a player and their values. */
@component("social_personal_prop_view")
export class SocialPersonalPropView extends BaseComponent {
  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  private data: DisplayCardInfo | undefined = undefined;
  private scene: socialScene | undefined = undefined;
  private isBuilt = false;

  initData(card: DisplayCardInfo, scene?: socialScene) {
    this.clear();
    this.data = card;
    this.scene = scene;
    this.updateView(this.node.active);
  }

  clear() {
    this.data = undefined;
    this.isBuilt = false;
    this.list.createCellListByData([]);
  }

  /** Draws the content when it becomes visible for the first time. */
  updateView(isVisible: boolean) {
    const { data, scene } = this;
    if (!isVisible || !data || this.isBuilt) return;
    this.isBuilt = true;
    const shownProps = [...data.PropInfo.values()]
      .filter(({ Name }) => getPropRow(Name)?.showInRoleView)
      .sort((a, b) => (getPropRow(a.Name)?.index ?? LAST_INDEX) - (getPropRow(b.Name)?.index ?? LAST_INDEX))
      .map(({ Name: prop, Value: value }): PropEntry => ({ prop, scene, value }));
    this.list.createCellListByData(shownProps);
  }
}
