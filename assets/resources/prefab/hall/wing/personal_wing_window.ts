import { popUp } from "#kit/windows";
import { PAGE_SIZE } from "../mount/stages";
import { wingBoard } from "./board";

export default () =>
  popUp(
    "personal_wing_window",
    "i18n_10214",
    { width: 704, height: PAGE_SIZE.height + 140, ribbon: "blue", panelName: "windowNode" },
    [{ ...wingBoard(), y: -20 }],
  );
