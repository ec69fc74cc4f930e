import { component } from "#engine/component";
import { CODE_LENGTH } from "#scripts/game_data/rules/crossover_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { CardForm } from "./card_tables";
import GameDataLinkageCard from "./gamedata_linkage_card";
import { LinkageCardConfirmWindow } from "./linkage_card_confirm_window";

const REFUSED_TEXT = "i18n_11459";
const INVALID_CODE_TEXT = "i18n_11460";

/** Redeems the code of a card that another player gives away. */
@component("linkage_card_key_convert_window")
export class LinkageCardKeyConvertWindow extends LinkageCardConfirmWindow {
  override onShow({ cdKey = "" }: { cdKey?: string } = {}) {
    this.showContent({
      title: "i18n_11455",
      text: "i18n_11466\ni18n_11467",
      confirm: "i18n_27",
      hint: "i18n_11465",
    });
    this.editBox.text = cdKey;
  }

  protected override async clickConfirm() {
    if (!this.editBox.text) return;
    const code = this.editBox.text.trim();
    if (!isValidCode(code)) return GF.showTip(INVALID_CODE_TEXT);
    GameDataLinkageCard.lastCdKey = code;
    const response = await sendRequestOnce("LinkageCardUseCDK", { CardCDK: code });
    if (!response) return;
    const { Code = 0, CardId } = response;
    // Ignore negative values of `Code`. They mean that the response was lost, so the card may still be
    // available.
    if (Code > 0) GF.showTip(REFUSED_TEXT);
    if (Code) return;
    if (this.isAlive) this.close();
    if (!CardId) return;
    const rewards = [{ cardId: CardId, count: 1, type: CardForm.Plain }];
    openWindow("linkage_card_reward_show_window", { rewards });
  }
}

function isValidCode(code: string) {
  const { min, max } = CODE_LENGTH;
  return code.startsWith(GameDataLinkageCard.getCDKPrefix()) && code.length >= min && code.length <= max;
}

export { LinkageCardKeyConvertWindow as default };
