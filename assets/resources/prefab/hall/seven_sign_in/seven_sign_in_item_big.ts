import { greatDayCell } from "../seven_days_login/parts";

export default () => greatDayCell("seven_sign_in_item_big", "seven_sign_in_item");
