import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { Align } from "#engine/widgets/align";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SceneAdapter } from "#scripts/client_core/screens/scene_adapter";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import "#scripts/global/widgets/nodeWidgetTop";
import { openWindow } from "#scripts/global/windows/open_window";
import "./native_repair_window";
import { ProgressAction } from "./progress_action";
import { openCustomerService } from "./set_up_service_window";

/** Advice for healthy play, and the name of the publisher. */
const PUBLISHER_TEXT = "i18n_12700i18n_12675i18n_12676i18n_12677i18n_12678i18n_12679";

/** Space for the bar at the lower edge of tall phones. */
const TALL_PHONE_MARGIN = 50;

const HINT_TEXTS = [1, 2, 3, 4, 5, 6, 7, 8, 14].map((number) => `i18n_${31040000 + number}`);
const HINT_SECONDS = 5;

/** Index of the current hint. The next scene continues with it. */
let hintIndex = Math.floor(Math.random() * HINT_TEXTS.length);

/** Common base of the launch scene and the login scene, which look the same. */
export abstract class LaunchScreen extends BaseComponent {
  @ncg({ path: "bottom.bar", type: ProgressAction }) progressBar: ProgressAction;
  @ncg("bottom.bar.percent:lab") progressLbl: Label;
  @ncg("bottom.bar.hint:lab") hintLabel: Label;
  @ncg("bottom.tip:lab") tipLabel: Label;
  @ncg("bottom.version:lab") verLbl: Label;
  @ncg("bottom.publication:lab") pubLab: Label;
  @ncg("bottom.privacy") privacyNode: Node;
  @ncg({ path: "bottom", type: "Align" }) bottomWidget: Align;
  @ncg("top.limit") limitNode: Node;
  @ncg("top.left") leftNode: Node;

  override onLoad() {
    super.onLoad();
    touches.multiTouch = false;
    SceneAdapter.autoAdapter();
    if (!GF.isFullPhone()) return;
    this.bottomWidget.bottom = TALL_PHONE_MARGIN;
    this.bottomWidget.updateAlignment();
  }

  /**
   * Shows the age limit and the version. They need no translation, so this works before the texts have
   * loaded.
   */
  showVersion() {
    this.limitNode.active = Boolean(SystemInfo.limitAge);
    this.verLbl.text = SystemInfo.version;
  }

  showPublication(isPrivacyShown: boolean) {
    this.pubLab.text = SystemInfo.privacyOpen ? PUBLISHER_TEXT : "";
    this.privacyNode.active = SystemInfo.privacyOpen && isPrivacyShown;
  }

  showHints() {
    this.hintLabel.text = HINT_TEXTS[hintIndex];
    this.schedule(this.showNextHint, HINT_SECONDS);
  }

  private showNextHint() {
    hintIndex = (hintIndex + 1) % HINT_TEXTS.length;
    this.hintLabel.text = HINT_TEXTS[hintIndex];
  }

  readonly showPercent = (progress: number) => {
    // Add a little before rounding down: 100 * 0.29 is slightly less than 29.
    this.progressLbl.text = `${Math.floor(progress * 100 + 1e-6)}%`;
  };

  @ccg("bottom.privacy")
  onClickYinsiBtn() {
    const success = () => GF.showTip("i18n_11205");
    core.Device.setClipboardData({ data: SystemInfo.privacyUrl?.privacy ?? "", success });
  }

  @ccg("top.limit")
  onClickLimiterBtn() {
    if (SystemInfo.privacyOpen) openWindow("com_text_window", { title: "i18n_370", content: "i18n_12692" });
  }

  @ccg("top.left.set.inner:but")
  onClickSet() {
    openWindow("native_repair_window");
  }

  @ccg("top.left.service.inner:but")
  onClickService() {
    openCustomerService();
  }
}
