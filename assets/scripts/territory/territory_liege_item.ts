import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { drawAvatar, openPlayerCard } from "./territory_avatars";
import type { Member } from "./territory_lands";

/** A vassal. `OtherTag` is true if their liege is another player. */
export type Vassal = Member & { OtherTag?: boolean };

/** A vassal of the camp's owner, with the tribute paid so far. The player can release their own vassals. */
@component("territory_liege_item")
export class TerritoryLiegeItem extends BaseComponent {
  @ncg("icon:spr") avatar: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("fp:lab") powerLabel: Label;
  @ncg("tax:lab") tributeLabel: Label;
  @ncg("btn_free") freeButton: Node;
  private vassal: Vassal;

  updateView(_index: number, vassal: Vassal) {
    this.vassal = vassal;
    // Scale the avatar down, because the wings of some frames would cover the name.
    drawAvatar(this.avatar.node, vassal, { scale: 0.84 });
    setNameText(this.nameLabel, vassal.Name, Const.NameLimitLength);
    this.powerLabel.text = Util.formatNumber(vassal.Fp);
    this.tributeLabel.text = `i18n_450 ${Util.formatNumber(String(vassal.Tribute))}`;
    this.freeButton.active = !vassal.OtherTag;
  }

  @ccg("btn")
  onClickCard() {
    openPlayerCard(this.vassal.PlayerUid);
  }

  @ccg("btn_free")
  onClickFree() {
    const { PlayerUid } = this.vassal;
    confirmThen("i18n_31840011", () => releaseVassal(PlayerUid), "i18n_747");
  }
}

async function releaseVassal(PlayerUid: number) {
  // Refresh after any response, because the vassal may have become free in the meantime.
  if (await sendRequestOnce("DomainRelease", { PlayerUid }))
    Notifier.trigger(GameEventType.TERRITORY_LIST_UPDATE);
}
