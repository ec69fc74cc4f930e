import { component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { ScrollComponent } from "#scripts/global/lists/scroll_component";

/** Seconds between two qualities while the list builds up. */
const APART = 0.05;
enum Kind {
  Quality = 0,
  Wings = 1,
}

/** Wings by quality, the best ones first. */
@component("wing_list")
export class WingList extends BaseComponent {
  static override readonly values = ["qualityItem", "wingItemCell"];

  @ncg({ path: "", type: "scroll_component" }) list: ScrollComponent;
  @ncg({ path: "", type: "ScrollView" }) scroll: ScrollView;
  declare qualityItem: Prefab;
  declare wingItemCell: Prefab;
  private waiting: [quality: number, groups: readonly number[]][] = [];
  private onBuilt: (() => void) | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.list.prefabDic = {
      [Kind.Quality]: { itemPrefab: this.qualityItem, itemScript: "personal_wing_quality_item" },
      [Kind.Wings]: { itemPrefab: this.wingItemCell, itemScript: "personal_wing_cell" },
    };
  }

  /** Begins anew; what an earlier call has not built yet never comes. */
  build(byQuality: Record<number, readonly number[]>, onBuilt?: () => void) {
    this.begin(byQuality);
    this.onBuilt = onBuilt;
    this.setTimer(APART, this.addNext);
  }

  /** The same list with other contents: all at once, and it stays where the player has scrolled to. */
  refresh(byQuality: Record<number, readonly number[]>) {
    const offset = this.scroll.getScrollOffset();
    this.begin(byQuality);
    while (this.waiting.length > 0) this.addNext();
    this.scroll.scrollToOffset(offset);
  }

  /** To the title of a quality, or of the next better one. */
  scrollToQuality(quality: number, byQuality: Record<number, unknown>) {
    const better = Object.keys(byQuality).filter((other) => Number(other) > quality);
    this.list.moveToIndex(2 * better.length);
  }

  private begin(byQuality: Record<number, readonly number[]>) {
    this.unschedule(this.addNext);
    this.onBuilt = undefined;
    this.list.resetData();
    this.waiting = Object.entries(byQuality)
      .map(([quality, groups]): [number, readonly number[]] => [Number(quality), groups])
      .sort(([a], [b]) => b - a);
  }

  private addNext() {
    const next = this.waiting.shift();
    if (next) {
      this.list.createCellOne(next[0], Kind.Quality);
      this.list.createCellOne(next[1], Kind.Wings);
    }
    if (this.waiting.length > 0) return;
    this.unschedule(this.addNext);
    this.list.createCellAll();
    this.onBuilt?.();
  }
}
