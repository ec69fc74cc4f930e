import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { parseBonus } from "./mount_facts";
import type { StarRow } from "./star_facts";

/** The bonus of the current star and, after the arrow, that of the next one. */
@component("star_bonus")
export class StarBonus extends BaseComponent {
  @ncg("propName:lab") propName: Label;
  @ncg("propValue:lab") propValueLabel: Label;
  @ncg("up_arrow") upArrow: Node;
  @ncg("nextPropValue:lab") nextPropValueLabel: Label;

  show({ current, next }: { current?: StarRow; next?: StarRow }) {
    const [currentBonus, nextBonus] = [current, next].map((row) => row && parseBonus(row.OwnAttributes[0]));
    this.propName.text = (nextBonus ?? currentBonus)?.name ?? "";
    this.propValueLabel.text = `+${currentBonus?.value ?? "0%"}`;
    this.upArrow.active = nextBonus !== undefined;
    this.nextPropValueLabel.text = nextBonus ? `+${nextBonus.value}` : "";
  }
}
