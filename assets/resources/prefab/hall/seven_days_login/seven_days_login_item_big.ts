import { greatDayCell } from "./parts";

export default () => greatDayCell("seven_days_login_item_big", "seven_days_login_item");
