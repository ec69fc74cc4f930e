import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** Y position of the upper row if there are two. */
const UPPER_ROW_Y = 26;

/** Effects of a talent at one of its stages, with a row for each property. */
@component("personal_mastery_stage")
export class PersonalMasteryStage extends BaseComponent {
  @ncg({ list: "row[1-2].name:lab" }) names: Label[];
  @ncg({ list: "row[1-2].value:lab" }) values: Label[];

  show(id: number, stage: number) {
    this.initParse();
    const { ProficiencyConfigData } = ConfigLoad;
    const names = ProficiencyConfigData.getDescWithoutValue(id, stage);
    const values = ProficiencyConfigData.getDescValue(id, stage);
    for (const index of [0, 1]) {
      this.names[index].text = names[index] ?? "";
      this.values[index].text = values[index] ?? "";
    }
    const [first] = this.names;
    if (first.node.parent) first.node.parent.y = values.length > 1 ? UPPER_ROW_Y : 0;
  }
}
