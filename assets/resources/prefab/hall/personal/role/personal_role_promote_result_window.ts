import { stars } from "#kit/bars";
import { node, part } from "#kit/build";
import { gloopNewsWindow } from "./personal_role_activate_window";
import { changeRow, skillRow } from "./personal_role_promote_window";

export default () =>
  gloopNewsWindow("personal_role_promote_result_window", "i18n_54", [
    stars("star", 3, { y: 428, size: 66 }),
    node(
      "gains",
      {
        y: -206,
        width: 600,
        height: 420,
        components: [part("Layout", { type: "column", spacing: 10, alignY: "top" })],
      },
      [
        changeRow("levels", "i18n_56", "sky", {}),
        changeRow("attack", "i18n_58", "peach", {}),
        skillRow("skill1", {}),
        skillRow("skill2", {}),
      ],
    ),
  ]);
