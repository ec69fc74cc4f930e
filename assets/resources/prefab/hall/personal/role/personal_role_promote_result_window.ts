import { stars } from "#kit/bars";
import { node, part } from "#kit/build";
import { newsWindow } from "./personal_role_activate_window";
import { change, skillRow } from "./personal_role_promote_window";

export default () =>
  newsWindow("personal_role_promote_result_window", "i18n_54", [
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
        change("levels", "i18n_56", "sky", {}),
        change("attack", "i18n_58", "peach", {}),
        skillRow("skill1", {}),
        skillRow("skill2", {}),
      ],
    ),
  ]);
