/*
 * Builds a pop-up that asks for confirmation: a question, a board with a hint, the artifact and a
 * count, and buttons to cancel or agree.
 */
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { artifactFace } from "./parts";

/**
 * Placed 36 from either side, the two 236 wide buttons leave another 36 between them in the 580
 * wide window.
 */
const BUTTON_OPTIONS = { width: 236, height: 92, bottom: 36 };

export default () =>
  popUp("artifact_refund_window", "i18n_3", { width: 580, height: 520 }, [
    label("question:lab", "i18n_484", "heading", { top: 66, width: 500 }),
    inner("board", { top: 122, width: 516, height: 232 }),
    label("hint:lab", "i18n_485", "quiet", { top: 140, width: 460 }),
    artifactFace("face", { x: -40, top: 198 }),
    label("count:lab", "", "heading", { left: 325, top: 234, width: 110 }),
    button("cancel:but", "blue", "i18n_136", { ...BUTTON_OPTIONS, left: 36 }),
    button("sure:but", "green", "i18n_176", { ...BUTTON_OPTIONS, right: 36, pays: true }),
  ]);
