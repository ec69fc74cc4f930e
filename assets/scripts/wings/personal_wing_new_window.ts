import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { PagedWindow } from "#scripts/commons/stars/paged_window";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { PersonalWingView } from "./personal_wing_view";
import type { WingChoice } from "./wing_board";

const TABS_PATH = "windowNode.toggleGroup";
enum Tab {
  Junior = 0,
  Senior = 1,
}

/** The normal wings, and the senior wings on a page of their own. */
@component("personal_wing_new_window")
export class PersonalWingNewWindow extends PagedWindow {
  static readonly resPath = "prefab/hall/wing/personal_wing_new_window";
  static readonly dependentAssets = [{ path: PersonalWingView.resPath, type: "prefab" }];

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ list: `${TABS_PATH}.Toggle[1-2]`, type: "Toggle" }) toggles: Toggle[];
  @ncg({ list: `${TABS_PATH}.Toggle[1-2].redpoint` }) redpoints: Node[];
  @ncg({ path: "windowNode.btn_lock", type: "Node" }) lock: Node;
  @ncg("windowNode.contentView") contentView: Node;
  protected readonly pageNames = ["personal_wing_view", "personal_wing_senior_view"] as const;
  private choice: WingChoice | undefined = undefined;

  override onLoad() {
    super.onLoad();
    const [JuniorWing, SeniorWing] = this.redpoints;
    showBadges({ [RedDotKey.JuniorWing]: JuniorWing, [RedDotKey.SeniorWing]: SeniorWing });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showLock, this);
    this.showLock();
  }

  override onShow(choice?: WingChoice) {
    this.choice = choice ?? this.choice;
    this.showPage(this.selected);
  }

  /** Selects the wing that the window was opened with, whenever the page with the normal wings is shown. */
  protected override onPageShown(index: number, page: Node) {
    if (index === Tab.Junior && this.choice) page.getComponent(PersonalWingView)?.initData(this.choice);
  }

  private get isLocked() {
    return !SystemLock.isUnlock(SystemTargetType.SeniorWing);
  }

  private showLock() {
    this.lock.active = this.isLocked;
  }

  @ccg([
    { node: `${TABS_PATH}.Toggle1`, customEventData: Tab.Junior },
    { node: `${TABS_PATH}.Toggle2`, customEventData: Tab.Senior },
  ])
  onClickToggle(_event: unknown, index: Tab) {
    if (index !== this.selected) this.showPage(index === Tab.Senior && this.isLocked ? Tab.Junior : index);
  }

  /** Shows how to unlock the tab. The button covers the tab while it is locked. */
  @ccg("windowNode.btn_lock")
  onClickSeniorLock() {
    GF.showTip(SystemLock.getDesc(SystemTargetType.SeniorWing), false);
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }
}
