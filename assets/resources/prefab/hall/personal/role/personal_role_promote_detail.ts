import { stars } from "#kit/bars";
import { label, node } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";
import { bubbleWindow, INNER_WIDTH } from "./personal_role_skill_detail";

export default () =>
  bubbleWindow("personal_role_promote_detail", [
    label("title:lab", "i18n_89", "brightSmall", { width: INNER_WIDTH, height: 30 }),
    node("stars", { width: INNER_WIDTH, height: 46 }, [stars("star", 3, { size: 44 })]),
    node("bonus", { width: INNER_WIDTH, height: 42, components: [rowLayout(2)] }, [
      label("attr:lab", "i18n_87", outlined(30)),
      label("value:lab", "", outlined(30), { color: palette.brightGreen }),
    ]),
    label("scope:lab", "i18n_79", "brightSmall", { width: INNER_WIDTH, height: 30 }),
  ]);
