import { node } from "#kit/build";
import { popUp } from "#kit/windows";
import { PANEL_SIZE } from "./parts";

export default () =>
  popUp("personal_mastery_window", "", { ...PANEL_SIZE, y: -16 }, [node("holder", { ...PANEL_SIZE })]);
