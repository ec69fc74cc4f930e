import { node, part } from "#kit/build";
import { rowButton } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 560;
const HEIGHT = 480;

const column = part("Layout", { type: "column", spacing: 16 });

/** Lets the player choose a language. The window adds a copy of the button for each further one. */
export default () =>
  popUp("choose_language_window", "i18n_13681", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    node("languages", { y: -18, width: WIDTH - 60, height: HEIGHT - 110, components: [column] }, [
      rowButton("language:but", "i18n_13682", { icon: "images/icon/language", labelName: "des" }),
    ]),
  ]);
