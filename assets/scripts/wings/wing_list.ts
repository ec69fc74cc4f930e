import { component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { ScrollComponent } from "#scripts/global/lists/scroll_component";

/** Seconds between two qualities while the list is being built. */
const INTERVAL_SECONDS = 0.05;
enum PartKind {
  Quality = 0,
  Wings = 1,
}

/** Wings by quality, best first. */
@component("wing_list")
export class WingList extends BaseComponent {
  static override readonly values = ["qualityItem", "wingItemCell"];

  @ncg({ path: "", type: "scroll_component" }) list: ScrollComponent;
  @ncg({ path: "", type: "ScrollView" }) scroll: ScrollView;
  declare qualityItem: Prefab;
  declare wingItemCell: Prefab;
  private waitingParts: [quality: number, groups: readonly number[]][] = [];
  private onBuilt: (() => void) | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.list.prefabDic = {
      [PartKind.Quality]: { itemPrefab: this.qualityItem, itemScript: "personal_wing_quality_item" },
      [PartKind.Wings]: { itemPrefab: this.wingItemCell, itemScript: "personal_wing_cell" },
    };
  }

  /** Builds the list from the start. Parts of an earlier call that haven't been built yet are dropped. */
  build(byQuality: Record<number, readonly number[]>, onBuilt?: () => void) {
    this.startBuilding(byQuality);
    this.onBuilt = onBuilt;
    this.setTimer(INTERVAL_SECONDS, this.addNextParts);
  }

  /** Updates the list in one go, and keeps the scroll position. */
  refresh(byQuality: Record<number, readonly number[]>) {
    const offset = this.scroll.getScrollOffset();
    this.startBuilding(byQuality);
    while (this.waitingParts.length > 0) this.addNextParts();
    this.scroll.scrollToOffset(offset);
  }

  /** Scrolls to the heading of a quality. If there are no wings of it, scrolls to the next lower quality. */
  scrollToQuality(quality: number, byQuality: Record<number, unknown>) {
    const better = Object.keys(byQuality).filter((other) => Number(other) > quality);
    this.list.moveToIndex(2 * better.length);
  }

  private startBuilding(byQuality: Record<number, readonly number[]>) {
    this.unschedule(this.addNextParts);
    this.onBuilt = undefined;
    this.list.resetData();
    this.waitingParts = Object.entries(byQuality)
      .map(([quality, groups]): [number, readonly number[]] => [Number(quality), groups])
      .sort(([a], [b]) => b - a);
  }

  private addNextParts() {
    const next = this.waitingParts.shift();
    if (next) {
      this.list.createCellOne(next[0], PartKind.Quality);
      this.list.createCellOne(next[1], PartKind.Wings);
    }
    if (this.waitingParts.length > 0) return;
    this.unschedule(this.addNextParts);
    this.list.createCellAll();
    this.onBuilt?.();
  }
}
