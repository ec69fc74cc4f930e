import { label, node } from "#kit/build";
import { popUp } from "#kit/windows";

const WIDTH = 620;

export default () =>
  popUp("msg_tip_window", "i18n_3", { width: WIDTH, height: 280, ribbon: "blue" }, [
    node("content", { top: 66, width: WIDTH - 100, height: 170 }, [
      label("text:lab", "", "text", { width: WIDTH - 100, lineHeight: 38 }),
    ]),
  ]);
