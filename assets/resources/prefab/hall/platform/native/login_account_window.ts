import { node, part, skeleton } from "#kit/build";
import { rowButton } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 560;
const HEIGHT = 600;

const greetingGloop = skeleton("greeter", "animation/gloop/dollop", {
  x: -160,
  y: HEIGHT / 2 - 14,
  scale: 1.1,
  animation: "stand",
});

const columnLayout = part("Layout", { type: "column", spacing: 16 });

export default () =>
  popUp("login_account_window", "i18n_31030004", { width: WIDTH, height: HEIGHT, behind: [greetingGloop] }, [
    node("channels", { y: -18, width: WIDTH - 60, height: HEIGHT - 110, components: [columnLayout] }, [
      rowButton("apple:but", "i18n_13836", { color: "purple", letter: "A" }),
      rowButton("google:but", "i18n_13837", { color: "red", letter: "G" }),
      rowButton("facebook:but", "i18n_13838", { color: "blue", letter: "F" }),
      rowButton("guest:but", "i18n_13839", { color: "green", icon: "images/icon/account" }),
    ]),
  ]);
