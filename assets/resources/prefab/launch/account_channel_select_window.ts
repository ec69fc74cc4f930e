import { node, part } from "#kit/build";
import { rowButton } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 560;
const HEIGHT = 480;

const columnLayout = part("Layout", { type: "column", spacing: 16 });

export default () =>
  popUp("account_channel_select_window", "i18n_12183", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    node("channels", { y: -18, width: WIDTH - 60, height: HEIGHT - 110, components: [columnLayout] }, [
      rowButton("apple:but", "i18n_12186", { color: "purple", letter: "A" }),
      rowButton("facebook:but", "i18n_12188", { color: "blue", letter: "F" }),
      rowButton("google:but", "i18n_12187", { color: "red", letter: "G" }),
    ]),
  ]);
