import { node, part } from "#kit/build";
import { starUpWindow } from "../../mount/star_up";

export default () =>
  starUpWindow(
    "personal_wing_senior_pop_window",
    node("wing", { y: 170, scale: 1.5, components: [part("Skeleton")] }),
  );
