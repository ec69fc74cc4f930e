import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { HubGift, Linkage86Manager } from "./gamedata_linkage86";

const CLAIM_TEXT = "i18n_201";
const CLAIMED_TEXT = "i18n_210";
const JOIN_FIRST_TEXT = "i18n_4012";

/** A gift for players who have joined the platform's club. */
@component("linkage86_tab2_window")
export class Linkage86Tab2Window extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab2_window";

  @ncg("banner2.rewards") rewards: Node;
  @ncg("box:but") claimButton: Button;
  @ncg("box:but.face.label:lab") caption: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onGiftTaken, this);
    const gift = GameDataExchange.getExchangeConfig(HubGift.GameClub);
    if (gift) RewardItemFactory.createItems(gift.content, { parent: this.rewards });
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  @ccg("box:but")
  onClickClaim() {
    void runExclusively("club gift", async () => {
      if (await Linkage86Manager.bJoinGameClub()) await GameDataExchange.exchangeIem(HubGift.GameClub);
      else GF.showTip(JOIN_FIRST_TEXT);
    });
  }

  private onGiftTaken(id: number) {
    if (id !== HubGift.GameClub) return;
    this.refresh();
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  private refresh() {
    const isTaken = Linkage86Manager.isGiftTaken(HubGift.GameClub);
    this.claimButton.interactable = !isTaken;
    this.caption.text = isTaken ? CLAIMED_TEXT : CLAIM_TEXT;
  }
}
