import { node } from "#kit/build";
import { ROW } from "../cards";
import { dayCard } from "./day_card";

export default () => node("shop_day_item5", { width: ROW, height: 214 }, [dayCard("card1", false)]);
