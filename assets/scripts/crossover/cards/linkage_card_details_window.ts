import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { CardTables } from "./card_tables";
import { CardWindow } from "./card_window";
import GameDataLinkageCard from "./gamedata_linkage_card";

/** A large card with its description. Spare copies can be given away from here. */
@component("linkage_card_details_window")
export class LinkageCardDetailsWindow extends CardWindow {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_details_window";

  @ncg("windowNode.des:lab") textLabel: Label;
  @ncg("windowNode.title:lab") title: Label;
  @ncg({ path: "windowNode.btn_giveAway", type: "Button" }) giveButton: Button;
  private cardId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.LINKAGE_CARD_UPDATE, this.showButton, this);
  }

  override onShow({ cardId }: { cardId: number }) {
    this.cardId = cardId;
    const card = this.showCard(cardId);
    if (!card) return this.close();
    this.textLabel.text = card.Message;
    this.title.text = CardTables.getCardVerCfg(card.Version)?.Title ?? "";
    this.giveButton.node.active = !SystemInfo.closeLinkShare;
    this.showButton();
  }

  @ccg("windowNode.btn_giveAway")
  async onClickGiveAway() {
    const { cardId } = this;
    if (!CardTables.isCanGiveAway(cardId)) return;
    const cardCdKey = await runExclusively(`card ${cardId}`, () =>
      GameDataLinkageCard.getCardCdKeyById(cardId),
    );
    if (!cardCdKey || !this.isAlive) return;
    const gift = { cardId, cardCdKey };
    const shareInfo = { title: getShareTitle(cardId), image: SystemInfo.cardShareImage };
    openWindow("linkage_card_giveAway_window", core.Frame.canShare2SNS() ? { ...gift, ...shareInfo } : gift);
  }

  private showButton() {
    this.giveButton.interactable = CardTables.isCanGiveAway(this.cardId);
  }
}

function getShareTitle(cardId: number) {
  const { NormalItemId, StarItemId } = CardTables.getCardConfigById(cardId) ?? {};
  const name = ConfigLoad.ItemConfigData.getItemInfo(NormalItemId || StarItemId || 0)?.name ?? "";
  return `送你一张【${I18N.getCfgString(name)}】，快快领取吧！`;
}
