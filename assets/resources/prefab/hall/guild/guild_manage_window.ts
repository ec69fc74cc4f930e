import { label, node, part } from "#kit/build";
import { type ButtonColor, button } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp } from "#kit/windows";

const option = (name: string, color: ButtonColor, text: string) =>
  button(name, color, text, { width: 420, height: 88 });

export default () =>
  popUp("guild_manage_window", "i18n_31710012", { width: 560, height: 640, ribbon: "blue" }, [
    row("member", { top: 62, width: 500, height: 120 }, [
      node("head", { x: -190, width: 80, height: 80 }),
      label("name:lab", "", "strong", { left: 120, y: 20, width: 350, height: 40 }),
      label("job:lab", "", "quiet", { left: 120, y: -22, width: 350, height: 34 }),
    ]),
    node(
      "options",
      {
        y: -90,
        width: 500,
        height: 400,
        components: [part("Layout", { type: "column", spacing: 18 })],
      },
      [
        option("promote", "blue", "i18n_31710017"),
        option("demote", "blue", "i18n_31710018"),
        option("hand_over", "orange", "i18n_31710019"),
        option("expel", "red", "i18n_31710020"),
      ],
    ),
  ]);
