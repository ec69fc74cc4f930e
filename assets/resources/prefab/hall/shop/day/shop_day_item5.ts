import { node } from "#kit/build";
import { ROW_WIDTH } from "../cards";
import { dayCard } from "./day_card";

export default () => node("shop_day_item5", { width: ROW_WIDTH, height: 214 }, [dayCard("card1", false)]);
