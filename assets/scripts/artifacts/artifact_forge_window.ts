import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ArtifactShopView } from "./artifact_shop_view";
import { ArtifactSummonView } from "./artifact_summon_view";

const TAB_PATHS = [1, 2].map((index) => `windowNode.bottom.tabs.Toggle${index}`);
/** Position of an image that players can find in this window during the crossover event. */
const HIDDEN_VISITOR = { index: 3, pos: { x: 145, y: 40 }, scale: { x: -1, y: 1, z: 1 } };

/** The forge, with a page for draws and one for its shop. */
@component("artifact_forge_window")
export class ArtifactForgeWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/artifact/artifact_forge_window";

  override displayType = DisplayType.FullCover;
  override autoRelease = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({
    path: "windowNode.content.artifact_summon_view",
    comp: ArtifactSummonView,
    type: ArtifactSummonView,
  })
  summons: ArtifactSummonView;
  @ncg({ path: "windowNode.content.artifact_shop_view", comp: ArtifactShopView, type: ArtifactShopView })
  shop: ArtifactShopView;
  @ncg("windowNode.content") content: Node;
  @ncg({ path: "windowNode.bottom.tabs", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg("windowNode.block") block: Node;
  @ncg("windowNode.byte_record_node") recordNode: Node;

  override onLoad() {
    super.onLoad();
    this.block.active = false;
    this.summons.initParentView(this);
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.node });
    this.recordNode.active = core.Frame.isShowRecordNode();
  }

  override onShow({ idx = 0 }: { idx?: number } = {}) {
    this.tabs.index = idx;
    this.showPage();
    this.summons.refresh();
  }

  @ccg(TAB_PATHS.map((node) => ({ node, check: true })))
  showPage() {
    for (const [index, page] of this.content.children.entries()) page.active = index === this.tabs.index;
  }

  /**
   * Hides the visitor on the shop's page, where it would cover an item. Checked in each frame, because the
   * visitor may load after the page has opened.
   */
  override update() {
    const visitor = this.node.getChildByName("linkage86_find_icon");
    if (visitor) visitor.active = this.tabs.index === 0;
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }
}
