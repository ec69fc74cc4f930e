import { Prefab } from "#engine/prefab";
import { part } from "#kit/build";
import received from "../../shop/draw_role/role_receive_window";
import { wingCard } from "../tile";

export default () => ({
  ...received(),
  name: "wing_receive_window",
  components: [part("wing_receive_window", { itemPrefab: new Prefab(wingCard("wing_receive_item")) })],
});
