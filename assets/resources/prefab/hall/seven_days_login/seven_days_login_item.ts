import { dayCell } from "./parts";

export default () => dayCell("seven_days_login_item", "seven_days_login_item");
