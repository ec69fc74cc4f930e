import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { SubscribeIds } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";

const SECTIONS_PATH = "windowNode.ScrollView.view.content.Layout";

/**
 * Notifications by the path of the button that switches them. If there are several, the button shows the
 * state of the first one.
 */
const idsByButton: Record<string, number[]> = {
  "settle_down.btn_settle": [SubscribeIds.settle],
  "mining.btn_mining": [SubscribeIds.mining],
  "mining.btn_research": [SubscribeIds.research],
  "arena.btn_arena": [SubscribeIds.arena],
  "camp.btn_meat1": [SubscribeIds.meatRob1, SubscribeIds.meatRob2, SubscribeIds.meatRob3],
  "camp.btn_meat2": [SubscribeIds.meatFinish],
  "camp.btn_team": [SubscribeIds.team1, SubscribeIds.team2, SubscribeIds.team3],
  "farm.btn_farm1": [SubscribeIds.farm1],
  "farm.btn_farm2": [SubscribeIds.farm2],
  "guild.btn_guild": [SubscribeIds.guild],
};

/** Lets the player choose the game's notifications. */
@component("subscribe_window")
export class SubscribeWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/set_up/subscribe_window";

  override mask = 204;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.ScrollView", type: "ScrollView" }) scrollView: ScrollView;
  @ncg(SECTIONS_PATH) sections: Node;

  override onLoad() {
    super.onLoad();
    // Hide the arena's section, because this platform has no arena notifications.
    if (core.Frame.IsBytePlatform()) (this.sections.getChildByName("arena") as Node).active = false;
    GameDataSubscribe.updateAlways();
    Notifier.listen(GameEventType.SUBSCRIBE_STATE, this.showStates, this);
    // The platform's own community button would lie above this window.
    Notifier.trigger(GameEventType.SETUP_HIDE_GAMECLUB);
  }

  override onShow({ jumpData }: { jumpData?: unknown } = {}) {
    this.showStates();
    const [guildId] = GameDataSubscribe.adKey([SubscribeIds.guild]);
    this.scrollView.scrollToFraction({ y: Number(jumpData) === guildId ? 1 : 0 });
  }

  private showStates() {
    for (const [path, ids] of Object.entries(idsByButton)) {
      const [first] = GameDataSubscribe.adKey(ids);
      const isOn = Boolean(GameDataSubscribe.isOpen(first));
      (this.sections.find(path) as Node).active = isOn;
      (this.sections.find(`${path}Off`) as Node).active = !isOn;
    }
  }

  @ccg(
    Object.entries(idsByButton).flatMap(([path, customEventData]) =>
      ["", "Off"].map((suffix) => ({ node: `${SECTIONS_PATH}.${path}${suffix}`, customEventData })),
    ),
  )
  onClickSwitch(_touch: TouchEvent, ids: number[]) {
    GameDataSubscribe.switch(GameDataSubscribe.adKey(ids));
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  override onClose() {
    Notifier.trigger(GameEventType.SETUP_HIDE_GAMECLUB);
  }
}
