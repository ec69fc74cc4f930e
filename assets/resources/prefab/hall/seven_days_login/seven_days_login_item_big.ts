import { seventhDayCell } from "./parts";

export default () => seventhDayCell("seven_days_login_item_big", "seven_days_login_item");
