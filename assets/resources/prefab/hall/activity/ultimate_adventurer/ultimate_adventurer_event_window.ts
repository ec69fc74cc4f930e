import { label } from "#kit/build";
import { listWindow } from "./lists";
import event from "./ultimate_adventurer_event_item";

export default () =>
  listWindow("ultimate_adventurer_event_window", "i18n_31780007", event, [
    label("stage:lab", "", "heading", { x: -220, y: 352, width: 200, height: 40 }),
    label("state:lab", "", "quiet", { x: 220, y: 352, width: 200, height: 36 }),
  ]);
