import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { PopUp } from "#scripts/global/windows/pop_up";
import { openCustomerService } from "#scripts/launch/set_up_service_window";
import { showStars } from "./star_choice";

const MAX_STARS = 5;
/** Minimum number of stars for which the player is led to the store. */
const MIN_STARS_FOR_STORE = 4;

const logStage = (stage: string, details = {}) => GALog.ga(GAEvent.c_mark_app, { stage, ...details });

/**
 * Asks how the player likes the game. Satisfied players are led to the store, all others to the support team.
 */
@component("native_mark_window2")
export class NativeMarkWindow2 extends PopUp {
  static readonly resPath = "prefab/hall/native/native_mark_window2";

  override mask = 150;
  override coverFight = false;

  @ncg({ list: "window.stars.star[1-5]", type: "Sprite" }) stars: Sprite[];
  @ncg("window.prompt") prompt: Node;
  @ncg("window.store") store: Node;
  @ncg("window.service") service: Node;
  private star = 0;

  override onShow() {
    this.choose(0);
    this.showPart(this.prompt);
    logStage(GAPropValue.start);
  }

  @ccg([1, 2, 3, 4, 5].map((star) => ({ node: `window.stars.star${star}`, customEventData: star })))
  onClickStar(_touch: TouchEvent, star: number) {
    // Keep a full rating, so that an accidental tap can't lower it.
    if (this.star === MAX_STARS) return;
    this.choose(star);
    this.showPart(star >= MIN_STARS_FOR_STORE ? this.store : this.service);
  }

  @ccg("window.store.go:but")
  onClickStore() {
    this.close();
    core.SDK.markApp();
    logStage(GAPropValue.success, { star: this.star });
  }

  @ccg("window.store.later:but")
  override onClickClose() {
    this.close();
    logStage(GAPropValue.failed);
  }

  @ccg("window.service.help:but")
  onClickService() {
    this.close();
    logStage(GAPropValue.failed);
    openCustomerService();
  }

  private choose(star: number) {
    this.star = star;
    showStars(this.stars, star);
  }

  private showPart(part: Node) {
    for (const other of [this.prompt, this.store, this.service]) other.active = other === part;
  }
}
