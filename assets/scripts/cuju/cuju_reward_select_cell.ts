import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { parseGrandPrize } from "#scripts/game_data/rules/cuju_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import CujuData from "./cuju_data";
import { CuJuRewardSelectItem } from "./cuju_reward_select_item";

/** Initial position of the row of prizes. */
const START_POSITION = { x: -300, y: 24 };

/** The grand prizes of a tier. */
@component("cuju_reward_select_cell")
export class CuJuRewardSelectCell extends CommonTableCell {
  static readonly resPath = "prefab/hall/activity/cuju/cuju_reward_select_cell";
  static override readonly values = ["item"];

  @ncg({ path: "tittle.layout.lab1", type: "Label" }) title: Label;
  @ncg({ path: "tittle.layout.lab2", type: "Label" }) levels: Label;
  @ncg("ScrollView.view.grid") prizeRow: Node;
  /** Prefab of a prize in the row. */
  declare item: Prefab;

  override updateView(_index: number, level: number) {
    const pool = CujuData.getBigRewardByLevel(level);
    if (!pool) return;
    this.title.text = `i18n_773(${level})`;
    this.levels.text = `i18n_178:${pool.levels.join("/")}i18n_774`;
    this.prizeRow.destroyAllChildren();
    this.prizeRow.setPosition(START_POSITION.x, START_POSITION.y);
    const entries = pool.reward.toSorted((a, b) => parseGrandPrize(a).index - parseGrandPrize(b).index);
    for (const [position, entry] of entries.entries()) {
      const node = GF.instantiate(this.item, "cuju_reward_select_item");
      this.prizeRow.addChild(node);
      GF.addScriptComponent(node, CuJuRewardSelectItem).init(entry, level, position);
    }
  }
}
