import { node } from "#kit/build";
import { ROW_WIDTH } from "../cards";
import { dayCard } from "./day_card";

const CARD_X = (ROW_WIDTH + 10) / 4;

export default () =>
  node("shop_day_item4", { width: ROW_WIDTH, height: 292 }, [
    dayCard("card1", true, { x: -CARD_X }),
    dayCard("card2", true, { x: CARD_X }),
  ]);
