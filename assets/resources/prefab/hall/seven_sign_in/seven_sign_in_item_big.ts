import { seventhDayCell } from "../seven_days_login/parts";

export default () => seventhDayCell("seven_sign_in_item_big", "seven_sign_in_item");
