import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { cardBackground, framedCard } from "./linkage_card_details_window";
import { cardWindow, codeRow } from "./parts";

const SIZE = { width: 560, height: 830 };

export default () =>
  cardWindow("linkage_card_giveAway_window", { ...SIZE, title: "i18n_11462" }, [
    cardBackground(),
    framedCard(),
    label("des:lab", "i18n_31660012", "text", {
      bottom: 222,
      width: SIZE.width - 80,
      height: 84,
      lineHeight: 34,
    }),
    codeRow({ bottom: 132, width: SIZE.width - 70 }),
    button("btn_giveAway", "orange", "i18n_11462", { bottom: 32, width: 280 }),
  ]);
