import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { choices } from "#kit/toggles";
import { popUp } from "#kit/windows";

const WIDTH = 640;
const REASON_TEXTS = [12, 13, 14, 15, 16, 17].map((number) => `i18n_315000${number}`);

export default () =>
  popUp("chat_report_reason_window", "i18n_12038", { width: WIDTH, height: 680 }, [
    inner("said", { top: 68, width: WIDTH - 72, height: 148 }, [
      label("name:lab", "", "label", { top: 12, width: WIDTH - 120, height: 28 }),
      label("text:lab", "", "text", { bottom: 14, width: WIDTH - 120, height: 86 }),
    ]),
    label("question", "i18n_31500011", "strong", { top: 234, width: WIDTH - 72, height: 36 }),
    node("reasons", { top: 284, width: WIDTH - 72, height: 230 }, [
      choices("list", REASON_TEXTS, { width: WIDTH - 72, height: 68, columns: 2 }),
    ]),
    button("report", "orange", "i18n_12038", { bottom: 44, width: 280 }),
  ]);
