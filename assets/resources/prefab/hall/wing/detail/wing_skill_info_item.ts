import { sprite } from "#kit/build";
import { skillLine } from "./parts";

export default () =>
  skillLine("wing_skill_info_item", [sprite("lock", "images/icon/lock", { width: 32, height: 32 })]);
