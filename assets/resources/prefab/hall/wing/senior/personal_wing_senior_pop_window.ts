import { skeleton } from "#kit/build";
import { starUpWindow } from "../../mount/star_up";

export default () =>
  starUpWindow("personal_wing_senior_pop_window", skeleton("wing", "", { y: 170, scale: 1.5 }));
