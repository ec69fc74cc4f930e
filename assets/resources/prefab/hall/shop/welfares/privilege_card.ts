import { label } from "#kit/build";
import { CARD_SIZE, cardPage } from "./card_page";

export default () =>
  cardPage("privilege_card", "images/icon/privilege_card", [
    label("time:lab", "", "quiet", { bottom: 148, width: CARD_SIZE.width - 80, height: 34 }),
  ]);
