import { dayCell } from "../seven_days_login/parts";

export default () => dayCell("seven_sign_in_item", "seven_sign_in_item");
