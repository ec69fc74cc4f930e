import { type ComponentName, component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import type { Graphics } from "#engine/widgets/graphics";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Relax } from "#scripts/client_core/modules/relax";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { MasteryType } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { SimplePool } from "#scripts/global/lists/simple_pool";
import gamedata_mastery from "./gamedata_mastery";
import type { MasteryModel } from "./mastery_model";
import type { PersonalMasteryPoint } from "./personal_mastery_point";

const CELL_STEP = 160;
/** Distance from the edge of the content to the center of its first and last layer. */
const EDGE_MARGIN = 103;
/**
 * Horizontal positions of the nodes in a layer, by the number of nodes in it. With any other number, they are
 * centered.
 */
const NODE_X_BY_COUNT: Record<number, number[] | undefined> = { 2: [-83, 83], 3: [-165, 0, 165] };
/** Distance outside of the view within which nodes are already created. */
const PRELOAD_MARGIN = 320;
const LINE_STYLE = { width: 8, open: "#ffffff", locked: "#493f38" };

/** Where to place a talent. */
type Task = { id: number; x: number; y: number };

/** A tree that grows upwards from its root. Only the talents near the view have nodes. */
@component("personal_mastery_tree")
export class PersonalMasteryTree extends BaseComponent {
  static override readonly values = ["pointPrefab"];

  @ncg({ path: "", type: "ScrollView" }) scrollView: ScrollView;
  @ncg("view.content") content: Node;
  @ncg({ path: "view.content.lines", type: "Graphics" }) lines: Graphics;
  @ncg("view.content.nodes") nodeLayer: Node;
  @ncg("view.content.icons") iconLayer: Node;
  @ncg("view.content.labels") labelLayer: Node;
  @ncg("view.content.up_ani") upgradeAnimation: Node;
  declare pointPrefab: Prefab;
  protected readonly model: MasteryModel = gamedata_mastery;
  /** Name of the component that draws a node. */
  protected readonly pointName: ComponentName = "personal_mastery_point";
  private type: number = MasteryType.Common;
  private readonly points = new Map<number, PersonalMasteryPoint>();
  private readonly pool = new SimplePool(() => GF.instantiate(this.pointPrefab));
  /** Places talents one by one. An undefined task draws all lines. */
  private readonly queue = Relax.create<Task | undefined>("doMasteryComp", (task) =>
    task ? this.positionPoint(task) : this.drawLines(),
  );
  /** Talents whose nodes are up to date. */
  private readonly updatedIds = new Set<number>();
  /** Last scroll offset of each tree. */
  private readonly scrollOffsets = new Map<number, number>();
  /** Trees that were built before. `queue` updates them without spreading the work over several frames. */
  private readonly builtTypes = new Set<number>();
  /** Scroll offset of the last refresh, in layers. */
  private lastLayer = Number.MAX_SAFE_INTEGER;

  override onLoad() {
    super.onLoad();
    this.content.on(NodeEvent.position, () => this.refresh(false), this);
  }

  override onDestroy() {
    super.onDestroy();
    this.queue.destroy();
    this.pool.clear();
  }

  saveOffset() {
    this.scrollOffsets.set(this.type, this.scrollView.getScrollOffset().y);
  }

  /** Builds a tree and selects one of its talents. */
  show(type: number) {
    this.initParse();
    if (type !== this.type) {
      this.scrollView.stop();
      this.lines.clear();
      this.type = type;
    }
    const { model } = this;
    const layers = model.getLayers(type);
    const height = CELL_STEP * (layers.length - 1) + 2 * EDGE_MARGIN;
    const { content, lines, nodeLayer, iconLayer, labelLayer } = this;
    for (const node of [content, lines.node, nodeLayer, iconLayer, labelLayer]) node.height = height;

    const selected = model.selectMasteryPointId[type];
    const first = selected ? undefined : layers.flat().find((id) => model.isUnlockedOrResearching(id));
    model.selectMasteryPointId[type] = selected || first || model.getRoot(type);
    this.scroll(height, first);
    this.refresh(true);
    this.builtTypes.add(type);
  }

  /** Scrolls to the talent `first`. If it is undefined, scrolls to the last position, or to the root. */
  private scroll(height: number, first: number | undefined) {
    const view = this.scrollView.viewSize.height;
    const maxOffset = Math.max(0, height - view);
    let y = this.scrollOffsets.get(this.type) ?? maxOffset;
    if (first !== undefined && !SystemInfo.masteryNotAutoScroll) {
      const depth = this.model.getLayers(this.type).findIndex((layer) => layer.includes(first));
      y = Math.max(0, Math.min(-this.getLayerY(depth) - view / 2, maxOffset));
    }
    this.scrollView.scrollToOffset({ y });
    this.scrollOffsets.set(this.type, y);
  }

  private getLayerY(depth: number) {
    return -EDGE_MARGIN - (this.model.getLayers(this.type).length - depth - 1) * CELL_STEP;
  }

  /** Updates the nodes after the view has moved by a layer, or right away if `isForced`. */
  refresh(isForced: boolean) {
    const { y: offset } = this.scrollView.getScrollOffset();
    const topLayer = Math.ceil(offset / CELL_STEP);
    if (!isForced && topLayer === this.lastLayer) return;
    this.lastLayer = topLayer;
    if (isForced) this.updatedIds.clear();

    const lowest = -this.scrollView.viewSize.height - PRELOAD_MARGIN;
    const tasks = this.model.getLayers(this.type).flatMap((layer, depth) => {
      const y = this.getLayerY(depth);
      if (y + offset < lowest || y + offset > PRELOAD_MARGIN) return [];
      return layer.map((id, index) => ({ id, x: NODE_X_BY_COUNT[layer.length]?.[index] ?? 0, y }));
    });
    const visible = new Set(tasks.map(({ id }) => id));
    for (const id of [...this.points.keys()]) if (!visible.has(id)) this.recycleNode(id);

    this.queue.clearTaskList();
    const isLight = this.builtTypes.has(this.type);
    for (const task of tasks) if (!this.updatedIds.has(task.id)) this.queue.addTask(task, isLight);
    this.queue.addTask(undefined, isLight);
  }

  private recycleNode(id: number) {
    const point = this.points.get(id);
    point?.onPutInPool();
    this.pool.put(point?.node);
    this.points.delete(id);
    this.updatedIds.delete(id);
  }

  private positionPoint({ id, x, y }: Task) {
    let point = this.points.get(id);
    if (!point) {
      const node = this.pool.get();
      if (!node) return false;
      this.nodeLayer.addChild(node);
      point = GF.addScriptComponent<PersonalMasteryPoint>(node, this.pointName);
      point.setActive(true);
      point.setSelected(id === this.model.selectMasteryPointId[this.type]);
      this.points.set(id, point);
    }
    point.node.setPosition(x, y);
    point.init(id, true, this.iconLayer, this.labelLayer);
    this.updatedIds.add(id);
  }

  private drawLines() {
    this.lines.clear();
    for (const id of this.points.keys()) this.drawLinesFrom(id);
  }

  private drawLinesFrom(id: number) {
    const start = this.points.get(id)?.node;
    this.lines.lineWidth = LINE_STYLE.width;
    for (const child of this.model.getChildren(this.type)[id] ?? []) {
      const end = this.points.get(child)?.node;
      if (!start || !end) continue;
      this.lines.color = this.model.isLocked(child) ? LINE_STYLE.locked : LINE_STYLE.open;
      this.lines.line(start.x, start.y, end.x, end.y);
    }
  }

  /** Updates a talent that has reached a new stage, and those that it may have unlocked. */
  refreshPoint(id: number) {
    for (const changed of [id, ...(this.model.getChildren(this.type)[id] ?? [])])
      this.points.get(changed)?.init(changed, true, this.iconLayer, this.labelLayer);
    this.drawLinesFrom(id);
  }

  select(id: number) {
    this.model.selectMasteryPointId[this.type] = id;
    for (const [pointId, point] of this.points) point.setSelected(pointId === id);
  }

  /** Plays a burst of light on the selected talent. */
  showUpAnimation() {
    const point = this.points.get(this.model.selectMasteryPointId[this.type]);
    if (!point || !this.node.activeInHierarchy) return;
    const { upgradeAnimation } = this;
    tweens.stopTarget(upgradeAnimation);
    upgradeAnimation.setPosition(point.node.x, point.node.y);
    upgradeAnimation.setScale(0.5, 0.5);
    upgradeAnimation.opacity = 255;
    upgradeAnimation.active = true;
    tween(upgradeAnimation)
      .to(0.2, { scale: 1.1 }, { easing: "backOut" })
      .to(0.25, { scale: 1.3, opacity: 0 })
      .call(() => {
        upgradeAnimation.active = false;
      })
      .start();
  }
}
