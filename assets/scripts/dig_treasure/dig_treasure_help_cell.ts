import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** A rule on the help page. */
@component("dig_treasure_help_cell")
export class DigTreasureHelpCell extends BaseComponent {
  @ncg("item.des:lab") text: Label;

  init(text: string) {
    this.initParse();
    this.text.text = text.replaceAll("\\n", "\n");
  }
}
