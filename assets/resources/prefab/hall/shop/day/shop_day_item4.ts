import { node } from "#kit/build";
import { ROW } from "../cards";
import { dayCard } from "./day_card";

const X = (ROW + 10) / 4;

export default () =>
  node("shop_day_item4", { width: ROW, height: 292 }, [
    dayCard("card1", true, { x: -X }),
    dayCard("card2", true, { x: X }),
  ]);
