import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { formatPercent } from "#scripts/commons/goods/bonus_texts";
import { GameDataConst } from "#scripts/game_data/gamedata_const";

export interface PropertyGain {
  prop: string;
  value: number;
  /** Increase in the property's value at the next level. */
  increase?: number;
  /** Whether the artifact only gets this property at the next level. */
  isNew?: boolean;
}

const VALUE_WIDTH = 76;
/** Width of the increase after the value. The name gets the rest of the row. */
const INCREASE_WIDTH = 68;

/** A property that an artifact raises, and its increase at the next level. */
@component("artifact_awake_add_item")
export class ArtifactAwakeAddItem extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("value:lab") valueLabel: Label;
  @ncg("added:lab") increaseLabel: Label;
  @ncg("new") newMark: Node;

  show(gain: PropertyGain | undefined, isCompared = true) {
    this.initParse();
    this.node.active = gain !== undefined;
    if (!gain) return;
    const { prop, value, increase = 0, isNew = false } = gain;
    this.nameLabel.text = GameDataConst.FightBaseProp[prop]?.name ?? prop;
    this.valueLabel.text = isNew ? "" : `+${formatPercent(value)}`;
    this.increaseLabel.text = increase > 0 ? `+${formatPercent(increase)}` : "";
    this.newMark.active = isNew;
    const { width } = this.node;
    const nameWidth = width - VALUE_WIDTH - (isCompared ? INCREASE_WIDTH : 0);
    this.nameLabel.node.width = nameWidth;
    this.nameLabel.node.x = (nameWidth - width) / 2;
    this.valueLabel.node.x = nameWidth + (VALUE_WIDTH - width) / 2;
    this.newMark.x = this.valueLabel.node.x + 11;
  }
}
