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
  /** Increase at the next level. */
  added?: number;
  /** Whether the next level introduces this property. */
  isNew?: boolean;
}

const VALUE_WIDTH = 76;
/** Width of the increase after the value. The name gets the rest of the row. */
const INCREASE_WIDTH = 68;

/** A property that an artifact raises, and its increase at the next level. */
@component("artifact_awake_add_item")
export class ArtifactAwakeAddItem extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("value:lab") value: Label;
  @ncg("added:lab") added: Label;
  @ncg("new") newMark: Node;

  show(gain: PropertyGain | undefined, isCompared = true) {
    this.initParse();
    this.node.active = gain !== undefined;
    if (!gain) return;
    const { prop, value, added = 0, isNew = false } = gain;
    this.nameLabel.text = GameDataConst.FightBaseProp[prop]?.name ?? prop;
    this.value.text = isNew ? "" : `+${formatPercent(value)}`;
    this.added.text = added > 0 ? `+${formatPercent(added)}` : "";
    this.newMark.active = isNew;
    const { width } = this.node;
    const room = width - VALUE_WIDTH - (isCompared ? INCREASE_WIDTH : 0);
    this.nameLabel.node.width = room;
    this.nameLabel.node.x = (room - width) / 2;
    this.value.node.x = room + (VALUE_WIDTH - width) / 2;
    this.newMark.x = this.value.node.x + 11;
  }
}
