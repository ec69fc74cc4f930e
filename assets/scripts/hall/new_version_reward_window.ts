import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { showItems } from "#scripts/commons/goods/show_items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClaimState } from "#scripts/global/items/reward_base";
import { stretchScroll } from "#scripts/global/widgets/stretch_panel";
import { PopUp } from "#scripts/global/windows/pop_up";
import { NewVersionData } from "./new_version_data";

const MIN_TEXT_HEIGHT = 100;
const MAX_TEXT_HEIGHT = 400;

/** Announces a newer version of the app, with a link to the store. After the update, offers the reward. */
@component("new_version_reward_window")
export class NewVersionRewardWIndow extends PopUp {
  static readonly resPath = "prefab/hall/new_version/new_version_reward_window";

  override animType = AnimationType.None;

  @ncg("window.board") board: Node;
  @ncg("window.board.content:scroll") scroll: ScrollView;
  @ncg("window.board.content:scroll.view.text:ric") text: RichText;
  @ncg("window.reward") rewards: Node;
  @ncg({ path: "window.go:but", type: "Node" }) goButton: Node;
  @ncg({ path: "window.claim:but", type: "Node" }) claimButton: Node;
  private isClaimed = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_PERSIST, this.refresh, this);
  }

  override onShow() {
    this.text.text = NewVersionData.getLatestConfig()?.text ?? "";
    this.text.measure();
    const textHeight = Math.min(MAX_TEXT_HEIGHT, Math.max(MIN_TEXT_HEIGHT, this.text.node.height));
    const padding = this.board.height - this.scroll.node.height;
    if (this.windowNode) stretchScroll(this.windowNode, this.board, this.scroll, textHeight + padding);
    this.scroll.scrollToTop();
    this.refresh();
  }

  @ccg("window.go:but")
  onClickGo() {
    core.SDK.goAppStore();
  }

  @ccg("window.claim:but")
  async onClickClaim() {
    if (await NewVersionData.getNewVersionReward()) this.isClaimed = true;
    if (this.isAlive) this.refresh();
  }

  private refresh() {
    const state = this.isClaimed ? ClaimState.Received : ClaimState.Normal;
    showItems(this.rewards, NewVersionData.getRewards(), { state });
    this.claimButton.active = NewVersionData.canGetNewVerReward();
    this.goButton.active = NewVersionData.isNewVersion();
  }
}
