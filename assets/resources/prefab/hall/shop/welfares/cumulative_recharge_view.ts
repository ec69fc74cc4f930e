import { ribbon } from "#kit/panels";
import { giftCell } from "./gift_cell";
import { freeGift, helpButton, restOfPage, tallPage } from "./parts";

export default () =>
  tallPage("cumulative_recharge_view", [
    ribbon("banner", "i18n_287", { top: 0, x: -16, width: 600, height: 76, color: "orange", size: 26 }),
    helpButton({ right: 0, top: 6 }),
    freeGift({ top: 92 }),
    restOfPage(giftCell, 254),
  ]);
