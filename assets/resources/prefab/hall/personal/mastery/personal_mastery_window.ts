import { node } from "#kit/build";
import { popUp } from "#kit/windows";
import { PANEL } from "./parts";

export default () =>
  popUp("personal_mastery_window", "", { ...PANEL, y: -16 }, [node("holder", { ...PANEL })]);
