import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { type ButtonColor, button, roundButton } from "#kit/buttons";
import { panel, ribbon, row } from "#kit/panels";
import { textStyles } from "#kit/text";

const WIDTH = 600;
const HEIGHT = 430;
const ROW_SIZE = { width: 532, height: 128 };

/** A chat channel for a call for help. */
const channel = (name: string, text: string, color: ButtonColor, icon: string) =>
  row(name, ROW_SIZE, [
    sprite("disc", `images/kit/round_${color}`, { left: 20, width: 88, height: 88 }, [
      sprite("icon", `images/icon/${icon}`, { y: 3, width: 68, height: 68 }),
    ]),
    label("name", text, textStyles.heading, { left: 126, width: 180, height: 44 }),
    button("btn_yellow", "yellow", "i18n_13174", { right: 18, width: 206, height: 78, size: 28 }),
  ]);

/** Asks where the player wants to call for help. */
export default () =>
  node("terriory_chat_chanel_window", DESIGN_SIZE, [
    panel("windowNode", { width: WIDTH, height: HEIGHT }, [
      ribbon("ribbon", "i18n_13174", { y: HEIGHT / 2 + 2, width: 440 }),
      node(
        "layout",
        {
          y: -20,
          width: ROW_SIZE.width,
          height: 280,
          components: [part("Layout", { type: "column", spacing: 18 })],
        },
        [
          channel("chanel0", "i18n_141", "blue", "guild_chat"),
          channel("chanel1", "i18n_140", "green", "world_chat"),
        ],
      ),
      roundButton("btn_close", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
    ]),
  ]);
