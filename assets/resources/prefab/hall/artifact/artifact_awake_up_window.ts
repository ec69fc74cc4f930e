/*
 * Builds the pop-up that presents an artifact with its name and effects. The rays come first so
 * that they are drawn behind the face.
 */
import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";
import { artifactFace, effectsBoards } from "./parts";

const WIDTH = 676;

/**
 * With a width of 620, the two boards of 240 and 368 leave 12 between them. They end at 276 + 204
 * = 480, above the button at 510.
 */
export default () =>
  popUp(
    "artifact_awake_up_window",
    "i18n_31160004",
    { width: WIDTH, height: 640, ribbon: "purple", hideClose: true },
    [
      sprite("rays", "images/kit/rays", { top: 10, width: 260, height: 260, opacity: 120 }),
      artifactFace("face", { top: 78, scale: 1.15 }),
      label("name:lab", "", "heading", { top: 216, width: WIDTH - 80 }),
      ...effectsBoards(WIDTH - 56, 276),
      button("ok:but", "green", "i18n_27", { bottom: 34, width: 300, height: 96 }),
    ],
  );
