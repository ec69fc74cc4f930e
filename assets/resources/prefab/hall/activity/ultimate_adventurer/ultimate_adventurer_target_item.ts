import { taskRow } from "./rows";

export default () => taskRow("ultimate_adventurer_target_item");
