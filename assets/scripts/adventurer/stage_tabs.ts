import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { Toggle } from "#engine/widgets/toggle";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { UltimateAdventurerData as data } from "./ultimate_adventurer_data";

const REACHED_IMAGE = "images/kit/button_blue";
const UNREACHED_IMAGE = "images/kit/button_grey";

/** Tabs for the stages of the season, without the break at its end. */
@component("stage_tabs")
export class StageTabs extends BaseComponent {
  static readonly tabIndexes = [0, 1, 2, 3];

  @ncg({ list: "Toggle[1-4]", type: Toggle }) tabs: Toggle[];
  @ncg({ list: "Toggle[1-4]", type: "Sprite" }) backgrounds: Sprite[];
  @ncg({ list: "Toggle[1-4].off:lab" }) titles: Label[];
  @ncg({ list: "Toggle[1-4].checked.on:lab" }) selectedTitles: Label[];
  @ncg({ list: "Toggle[1-4].redpoint" }) badges: Node[];
  private selectedTab = -1;
  private currentStage = -1;

  override onLoad() {
    super.onLoad();
    const { TASK_COUNT_UPDATE, TASK_GETREWARD_UPDATE } = GameEventType;
    for (const event of [TASK_COUNT_UPDATE, TASK_GETREWARD_UPDATE])
      Notifier.listen(event, this.showBadges, this);
  }

  /** Shows the stages of the season, and selects the current one. */
  init() {
    for (const [index, stage] of this.stages.entries()) {
      const title = data.getStageCfg(stage)?.StagePageName ?? "";
      this.titles[index].text = this.selectedTitles[index].text = title;
    }
    this.selectedTab = -1;
    this.selectTab(Math.max(0, this.stages.indexOf(data.getAdventurerStage())));
    this.showStage(true);
    this.showBadges();
  }

  /** Selects a tab. Returns false if it was selected already. */
  selectTab(tab: number) {
    if (tab === this.selectedTab) return false;
    this.selectedTab = tab;
    this.tabs[tab].setQuietly(true);
    data.onClickStage = this.stages[tab] ?? -1;
    return true;
  }

  /**
   * Highlights the stages reached so far. Does nothing and returns false if the stage hasn't changed, unless
   * `isForced` is set.
   */
  showStage(isForced = false) {
    const stage = data.getAdventurerStage();
    if (stage === this.currentStage && !isForced) return false;
    this.currentStage = stage;
    const reachedTab = this.stages.indexOf(stage);
    for (const [index, background] of this.backgrounds.entries())
      background.frame = index > reachedTab ? UNREACHED_IMAGE : REACHED_IMAGE;
    return true;
  }

  private get stages(): readonly number[] {
    return data.getAdventurerActCfg()?.StageGroup.slice(0, StageTabs.tabIndexes.length) ?? [];
  }

  private showBadges() {
    for (const [index, stage] of this.stages.entries())
      this.badges[index].active = data.checkCompleteTaskByStage(stage);
  }
}
