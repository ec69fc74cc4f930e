import { dayCard } from "../../shop/day/day_card";
import { factoryPage } from "./page";

export default () =>
  factoryPage("cookie_factory_store_view", ["i18n_12244"], dayCard("cookie_factory_store_item", false), 34);
