import { label } from "#kit/build";
import { exchangeWindow } from "./common_exchange_window";

export default () =>
  exchangeWindow("com_exchange_window", [label("left:lab", "", "label", { y: 57, width: 300, height: 28 })]);
