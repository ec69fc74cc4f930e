import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataTTSidebar } from "./gamedata_ttsidebar";

/** Explains in three images how to open the game from the platform's sidebar, and pays the reward for it. */
@component("ttsidebar_window")
export class TtsidebarWindow extends PopUp {
  static readonly resPath = "prefab/settings/ttsidebar_window";

  @ncg("window.go") go: Node;
  @ncg("window.claim") claim: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TT_SIDEBAR_GETREWARD, this.refresh, this);
  }

  override onShow() {
    this.refresh();
  }

  private refresh() {
    const canClaim = GameDataTTSidebar.canClaim();
    this.claim.active = canClaim;
    this.go.active = !canClaim;
  }

  @ccg("window.go")
  onClickGo() {
    core.Frame.toTTSidebar();
  }

  @ccg("window.claim")
  async onClickClaim() {
    await GameDataTTSidebar.claim();
    if (this.isAlive && !GameDataTTSidebar.canShow()) this.close();
  }
}
