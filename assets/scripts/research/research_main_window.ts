import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Graphics } from "#engine/widgets/graphics";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { sendMessage } from "#scripts/protocol/send_message";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import gamedata_research from "./gamedata_research";
import { ResearchDetail } from "./research_detail";
import { ResearchProgress } from "./research_progress";
import type { ResearchTechCircle } from "./research_tech_circle";

const CELL_STEP = 215;
const FIRST_LAYER_TOP = 113;
const END_MARGINS = 226;
/** X positions by the number of nodes in a layer. With any other number, nodes are in the middle. */
const NODE_X_BY_COUNT: Record<number, number[] | undefined> = { 2: [-108, 108], 3: [-212, 0, 212] };
/** Nodes up to this distance outside the view are already shown. */
const PRELOAD_MARGIN = 70;
const LINE_START_OFFSET = 55;
const LINE_STYLE = { width: 8, open: "#ffffff", locked: "#493f38" };

/** The research tree, with the selected node and the current research. */
@component("research_main_window")
export class MineMainWindow extends PopUp {
  static readonly resPath = "prefab/hall/research/research_main_window";
  static override readonly values = ["circlePrefab"];

  override animType = AnimationType.None;
  override autoRelease = false;

  @ncg({ path: "window.item_bar", type: "common_item_view" }) itemBar: CommonItemView;
  @ncg({ path: "window.tree", type: "ScrollView" }) scrollView: ScrollView;
  @ncg("window.tree.view.content") content: Node;
  @ncg({ path: "window.tree.view.content.lines", type: "Graphics" }) lines: Graphics;
  @ncg("window.tree.view.content.nodes") nodeLayer: Node;
  @ncg("window.tree.view.content.icons") iconLayer: Node;
  @ncg("window.tree.view.content.labels") labelLayer: Node;
  @ncg({ path: "window.detail", comp: ResearchDetail, type: ResearchDetail }) detail: ResearchDetail;
  @ncg({ path: "window.progress", comp: ResearchProgress, type: ResearchProgress })
  progress: ResearchProgress;
  declare circlePrefab: Prefab;
  private readonly circles = new Map<number, ResearchTechCircle>();
  /** Maximum distance from the middle of the view at which nodes are shown. 0 shows all. */
  private visibleDistance = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RESEARCH_SELECT, this.selectTechCircle, this);
    Notifier.listen(GameEventType.RESEARCH_UPDATE_TECH, this.onTechChanged, this);
    Notifier.listen(GameEventType.RESEARCH_UPDATE_ENDTIME, this.onEndTimeChanged, this);
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.onEndTimeChanged, this);
    // Settle after a login, because research may have ended while the connection was lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.requestSettlement, this);
    // Redraw the nodes when the player gets ore while the window is open.
    Notifier.listen(GameEventType.RESEARCH_REDPOINT, this.refreshNodes, this);
    if (SystemInfo.researchOptimize) {
      this.visibleDistance = this.scrollView.viewSize.height / 2 + PRELOAD_MARGIN;
      this.content.on(NodeEvent.position, this.updateVisibleCircles, this);
    }
    registerGuideTargets(this, {
      research_tech: ({ id }) => this.circles.get(id)?.node,
      research_strength: () => this.detail.strengthenButton,
    });
  }

  override onShow() {
    this.requestSettlement();
    this.buildTree();
    this.itemBar.initParams({ itemId: ORE_ID });
    this.progress.refresh();
    this.updateLine();
  }

  override onClose() {
    getFeature("MineMessage").reqCheckTiegao();
  }

  /** Makes the server settle research that is over. */
  private requestSettlement() {
    sendMessage("ResearchCenterOpen");
  }

  // The tree

  private buildTree() {
    const layers = gamedata_research.getTechTree();
    const selectedId = gamedata_research.selectTechCircleId;
    if (!SystemInfo.researchOptimize) this.clearTree();
    for (const [depth, layer] of layers.entries())
      for (const [index, id] of layer.entries())
        this.positionCircle(
          id,
          NODE_X_BY_COUNT[layer.length]?.[index] ?? 0,
          -FIRST_LAYER_TOP - CELL_STEP * depth,
        );

    const height = CELL_STEP * (layers.length - 1) + END_MARGINS;
    for (const node of [this.content, this.nodeLayer, this.iconLayer, this.labelLayer]) node.height = height;
    const ids = layers.flat();
    const target = selectedId ?? ids.find(gamedata_research.isUnlockedOrResearching) ?? ids.at(-1);
    if (target === undefined) return;
    this.selectTechCircle(target);
    if (selectedId === undefined && !this.isAutoScrollDisabled()) this.scrollTo(target);
    this.updateVisibleCircles();
  }

  private clearTree() {
    for (const { node } of this.circles.values()) node.destroy();
    this.circles.clear();
  }

  /** Places a node of the tree. Reuses existing nodes, because the window is kept when it closes. */
  private positionCircle(id: number, x: number, y: number) {
    let circle = this.circles.get(id);
    if (!circle) {
      const node = GF.instantiate(this.circlePrefab);
      this.nodeLayer.addChild(node);
      node.setPosition(x, y);
      circle = GF.addScriptComponent<ResearchTechCircle>(node, "research_tech_circle");
      this.circles.set(id, circle);
    }
    circle.init(id, true, this.iconLayer, this.labelLayer);
  }

  private isAutoScrollDisabled() {
    return Boolean((SystemInfo as { researchNotAutoScroll?: unknown }).researchNotAutoScroll);
  }

  private scrollTo(id: number) {
    const { height } = this.scrollView.viewSize;
    const middle = -(this.circles.get(id)?.node.y ?? 0) - height / 2;
    this.scrollView.scrollToOffset({ y: Math.max(0, Math.min(middle, this.content.height - height)) });
  }

  private updateVisibleCircles() {
    if (!this.visibleDistance) return;
    for (const circle of this.circles.values()) {
      const { x, y } = circle.node.worldPosition;
      circle.setActive(Math.abs(this.scrollView.node.toLocal(x, y).y) <= this.visibleDistance);
    }
  }

  private updateLine() {
    this.lines.clear();
    this.lines.lineWidth = LINE_STYLE.width;
    for (const [id, { node }] of this.circles)
      for (const child of gamedata_research.getChildrenMap().get(id) ?? []) {
        const end = this.circles.get(child)?.getTopCenter();
        if (!end) continue;
        const startY = node.y - LINE_START_OFFSET;
        this.lines.color = gamedata_research.isLocked(child) ? LINE_STYLE.locked : LINE_STYLE.open;
        this.lines.curve(node.x, startY, node.x, end.y, end.x, (end.y + startY) / 2, end.x, end.y);
      }
  }

  // The selected node

  private selectTechCircle(id: number) {
    gamedata_research.selectTechCircleId = id;
    for (const [circleId, circle] of this.circles) circle.setSelected(circleId === id);
    this.updateDetail();
  }

  private updateDetail() {
    this.detail.show(gamedata_research.selectTechCircleId);
  }

  private refreshNodes() {
    for (const circle of this.circles.values()) circle.updateUI();
    this.updateDetail();
  }

  private onTechChanged() {
    this.refreshNodes();
    this.progress.refresh();
    this.updateLine();
  }

  /** Also redraws the nodes, because another node may be in research now, or none. */
  private onEndTimeChanged() {
    this.refreshNodes();
    this.progress.refresh();
  }

  /** Requests the next stage, even with a gray button: the response tells the player what is missing. */
  @ccg("window.detail.btn_strengthen")
  onClickStrengthen() {
    const id = gamedata_research.selectTechCircleId;
    if (id === undefined) return;
    const Stage = gamedata_research.getTechCircleStage(id) + 1;
    void sendRequestOnce("ResearchNodeEnhance", { NodeId: id, Stage });
    if (!this.progress.isShown && this.detail.isOreEnough) GameDataSubscribe.subReserch();
  }
}
