import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { Toggle } from "#engine/widgets/toggle";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showPulsingBadge } from "#scripts/commons/rewards/pulsing_badge";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import SevenWelfareData from "./sevenWelfare_data";

const OPEN_COLOR = "#FFFFFF";
const LOCKED_COLOR = "#ABABAB";

/** Tabs of the seven days. Those of future days are disabled. */
@component("welfare_days")
export class WelfareDays extends BaseComponent {
  static readonly allDays = Array.from({ length: WELCOME_DAYS }, (_, index) => index + 1);

  @ncg({ list: `toggle[1-${WELCOME_DAYS}]`, type: Toggle }) tabs: Toggle[];
  @ncg({ list: `toggle[1-${WELCOME_DAYS}].day`, type: "Label" }) names: Label[];
  @ncg({ list: `toggle[1-${WELCOME_DAYS}].redpoint`, comp: BreatheAnim, type: BreatheAnim })
  badges: BreatheAnim[];
  /** The selected day, 1-based. */
  selectedDay = 1;
  private edition = 0;
  private today = 0;

  init(edition: number) {
    this.edition = edition;
    this.openDays();
    this.select(this.today);
  }

  select(day: number) {
    this.selectedDay = day;
    this.tabs[day - 1].setQuietly(true);
    // Hide the selected tab's normal label, because that tab has another one.
    for (const [index, name] of this.names.entries()) name.node.active = index !== day - 1;
  }

  /** Enables the next tab if a new day begins while the window is open. */
  updateToday() {
    if (SevenWelfareData.getCurrentDay(this.edition) !== this.today) this.openDays();
  }

  showBadges() {
    for (const [index, badge] of this.badges.entries()) {
      const quests = SevenWelfareData.getTaskCfgsByIdx(this.edition, index + 1);
      showPulsingBadge(badge, index < this.today && quests.some(({ ID }) => GameDataTask.isClaimable(ID)));
    }
  }

  private openDays() {
    this.today = SevenWelfareData.getCurrentDay(this.edition);
    for (const [index, tab] of this.tabs.entries()) {
      tab.interactable = index < this.today;
      this.names[index].color = tab.interactable ? OPEN_COLOR : LOCKED_COLOR;
    }
    this.showBadges();
  }
}
