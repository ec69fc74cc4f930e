import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { resumeDraft } from "#scripts/global/windows/drafts";
import { PopUp } from "#scripts/global/windows/pop_up";
import { showStars } from "./star_choice";

const READY_COLOR = "#0766DF";
const DISABLED_COLOR = "#000000";

const logStage = (stage: string, details = {}) => GALog.ga(GAEvent.c_mark_app, { stage, ...details });

/** Asks for a rating. Good ones lead to the store, others to a form for feedback. */
@component("native_mark_window")
export class NativeMarkWindow extends PopUp {
  static readonly resPath = "prefab/hall/native/native_mark_window";

  override mask = 150;
  override coverFight = false;

  @ncg("window.rating") rating: Node;
  @ncg("window.feedback") feedback: Node;
  @ncg({ path: "window.close:but", type: "Node" }) closeButton: Node;
  @ncg({ list: "window.rating.stars.star[1-5]", type: "Sprite" }) stars: Sprite[];
  @ncg("window.rating.post.name:lab") postLabel: Label;
  @ncg("window.feedback.send.name:lab") sendLabel: Label;
  @ncg({ path: "window.feedback.words", type: "EditBox" }) textBox: EditBox;
  private star = 0;

  override onLoad() {
    super.onLoad();
    this.textBox.textChanged = [{ target: this.node, component: "native_mark_window", handler: "onWords" }];
  }

  override onShow() {
    this.showPage(this.rating);
    this.choose(0);
    this.textBox.text = "";
    resumeDraft(this.textBox, "feedback");
    this.onWords();
    logStage(GAPropValue.start);
  }

  @ccg([1, 2, 3, 4, 5].map((star) => ({ node: `window.rating.stars.star${star}`, customEventData: star })))
  onClickStar(_touch: TouchEvent, star: number) {
    this.choose(star);
  }

  @ccg("window.rating.later")
  override onClickClose() {
    this.close();
    logStage(GAPropValue.failed);
  }

  @ccg("window.rating.post")
  onClickPost() {
    const { star } = this;
    if (star === 0) return;
    if (star <= SystemInfo.markStarNoJump) {
      this.showPage(this.feedback);
      return;
    }
    this.close();
    core.SDK.markApp();
    logStage(GAPropValue.success, { star });
  }

  @ccg("window.feedback.again")
  onClickAgain() {
    this.showPage(this.rating);
  }

  @ccg("window.feedback.send")
  onClickSend() {
    const message = this.textBox.text;
    if (!message) return;
    this.close();
    logStage(GAPropValue.req, { msg: message });
  }

  /** Called whenever the text changes. */
  onWords() {
    this.sendLabel.color = this.textBox.text ? READY_COLOR : DISABLED_COLOR;
  }

  private choose(star: number) {
    this.star = star;
    showStars(this.stars, star);
    this.postLabel.color = star > 0 ? READY_COLOR : DISABLED_COLOR;
  }

  private showPage(page: Node) {
    this.rating.active = page === this.rating;
    this.feedback.active = page === this.feedback;
    this.closeButton.active = page === this.feedback;
  }
}
