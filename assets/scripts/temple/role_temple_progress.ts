import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { type Gloop, RoleTemple } from "./role_temple";

/** Progress of a gloop in the temple, with and without the selected fragments. */
@component("role_temple_progress")
export class RoleTempleProgress extends BaseComponent {
  @ncg({ path: "inject:pro", type: "ProgressBar" }) injectedBar: ProgressBar;
  @ncg("inject:lab") injectedLabel: Label;
  @ncg({ path: "select:pro", type: "ProgressBar" }) selectedBar: ProgressBar;
  @ncg("select:lab") selectedLabel: Label;
  private target = 0;
  private showsSelection = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ROLETEMPLE_INJECT_UPDATE, this.showProgress, this);
    Notifier.listen(GameEventType.ROLETEMPLE_SELECT_UPDATE, this.showProgress, this);
  }

  initProgress({ ID }: Gloop, showsSelection: boolean) {
    this.initParse();
    this.target = ID;
    this.showsSelection = showsSelection;
    this.selectedBar.node.active = showsSelection;
    this.selectedLabel.node.active = showsSelection;
    this.showProgress();
  }

  private showProgress() {
    if (!this.target) return;
    const maxCount = RoleTemple.getInjectMaxCount(this.target);
    const injected = RoleTemple.getInjectCount(this.target);
    const chosenCount = RoleTemple.getSelectAllCount(this.target);
    this.injectedBar.progress = injected / maxCount;
    this.selectedBar.progress = (injected + chosenCount) / maxCount;
    this.injectedLabel.text = `${this.showsSelection ? injected + chosenCount : injected}/${maxCount}`;
    this.selectedLabel.text = chosenCount > 0 ? `+${chosenCount}` : "";
  }
}

export { RoleTempleProgress as default };
