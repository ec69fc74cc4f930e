import { wingCard } from "./tile";

export default () => wingCard("personal_wing_item");
