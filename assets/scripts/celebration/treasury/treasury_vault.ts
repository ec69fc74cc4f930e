import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** One of the two treasuries: its belt, and the number of draws until the other one opens. */
@component("treasury_vault")
export class TreasuryVault extends BaseComponent {
  @ncg("belt.area") area: Node;
  @ncg("next:lab") nextLabel: Label;
  @ncg("progress.text:lab") count: Label;
  @ncg({ path: "progress", type: "ProgressBar" }) progress: ProgressBar;

  showDrawProgress(draws: number, times: number) {
    this.count.text = `${draws}/${times}`;
    this.progress.progress = draws / times;
  }
}
