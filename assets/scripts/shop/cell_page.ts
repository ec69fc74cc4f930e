import type { ComponentName } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ScrollComponent } from "#scripts/global/lists/scroll_component";
import type { JapanPrivacyEntrance } from "./japan_privacy_entrance";

/** Seconds between two cells when the page is shown for the first time. */
const INTERVAL_SECONDS = 0.05;

export type Cell = readonly [kind: ComponentName, data?: unknown];

/** Base class for shop pages that list cells of several kinds. */
export abstract class CellPage extends BaseView {
  static override readonly values: readonly string[] = ["cells"];

  @ncg({ path: "list", type: "scroll_component" }) list: ScrollComponent;
  @ncg({ path: "banner.japan_law", type: "japan_privacy_entrance" }) legalNotice: JapanPrivacyEntrance;
  /** Prefabs by kind of cell. The component has the same name as the kind. */
  declare cells: Record<string, Prefab>;
  private wasFilled = false;
  private pendingCells: Cell[] = [];
  /** The cells that the page was last filled with, as JSON. */
  private shownCells = "";

  /** The cells to show, from top to bottom. */
  protected abstract getCells(): Cell[];

  override onLoad() {
    super.onLoad();
    this.list.prefabDic = Object.entries(this.cells).map(([itemScript, itemPrefab]) => ({
      itemPrefab,
      itemScript: itemScript as ComponentName,
    }));
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
  }

  override onEnable() {
    super.onEnable();
    this.legalNotice.init();
    this.fill();
  }

  private fill() {
    this.unschedule(this.addNextCell);
    this.list.resetData();
    this.pendingCells = this.getCells();
    this.shownCells = JSON.stringify(this.pendingCells);
    this.addNextCell();
    if (this.wasFilled) while (this.pendingCells.length > 0) this.addNextCell();
    else this.schedule(this.addNextCell, INTERVAL_SECONDS);
    this.wasFilled = true;
  }

  /**
   * Refills the page if a new stage has unlocked an offer. Otherwise it stays as it is, because the player
   * may be about to buy.
   */
  private onUnlock() {
    if (this.node.activeInHierarchy && JSON.stringify(this.getCells()) !== this.shownCells) this.fill();
  }

  private addNextCell() {
    const cell = this.pendingCells.shift();
    if (cell) this.list.createCellOne(cell[1], Object.keys(this.cells).indexOf(cell[0]));
    if (this.pendingCells.length > 0) return;
    this.unschedule(this.addNextCell);
    this.list.createCellAll();
  }
}
