import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { CookieFactoryData } from "./cookie_factory_data";

/** Seconds between the end of a run and the check for the next one. */
const NEXT_RUN_DELAY_SECONDS = 2;

/** Base of the cookie factory's two pages: a list, and a countdown to the end of the run. */
export abstract class CookieFactoryPage extends BaseView {
  @ncg({ path: "BTM.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "TOP.time", comp: CommonCountdown, type: CommonCountdown }) time: CommonCountdown;
  @ncg("TOP.time.txt:lab") timeText: Label;

  /** Requests the contents of the page and shows them. */
  protected abstract refresh(): void;

  override start() {
    super.start();
    // Wait for the first frame, because the page has no size before it.
    this.scheduleOnce(this.refresh);
  }

  override onEnable() {
    super.onEnable();
    this.updateLeftTime();
  }

  override onDisable() {
    this.time.stop();
    super.onDisable();
  }

  protected updateLeftTime() {
    const end = CookieFactoryData.getEndTime();
    this.time.node.active = end > 0;
    if (end > 0) this.time.init(end, this.showTime);
  }

  private showTime = (secondsLeft: number) => {
    this.timeText.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
    if (secondsLeft > 0) return;
    this.time.node.active = false;
    this.scheduleOnce(this.showNextRun, NEXT_RUN_DELAY_SECONDS);
  };

  /** Shows the next run, if it has started right away. */
  private showNextRun() {
    if (!CookieFactoryData.isOpen()) return;
    this.updateLeftTime();
    this.refresh();
  }
}

/** Puts the entries that are still available first. */
export function sortAvailableFirst<Entry>(entries: readonly Entry[], isAvailable: (entry: Entry) => boolean) {
  return [...entries.filter(isAvailable), ...entries.filter((entry) => !isAvailable(entry))];
}
