import { skillLine } from "./parts";

export default () => skillLine("wing_senior_skill_info_item");
