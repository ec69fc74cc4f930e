import { listWindow } from "./lists";
import task from "./ultimate_adventurer_task_item";

export default () => listWindow("ultimate_adventurer_task_window", "i18n_189", task);
