import { label } from "#kit/build";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { resultWindow } from "./result_parts";

export default () =>
  resultWindow("dungeon_result_window2", "i18n_331", 680, [
    inner("score", { top: 158, width: 536, height: 132, tone: "violet" }, [
      label("damage:lab", "", outlined(46), { y: 22, width: 480, height: 62 }),
      label("record:lab", "i18n_337", "strong", { y: -34, width: 480, height: 36 }),
    ]),
    label("more:lab", "i18n_332", "quiet", { top: 310, width: 480, height: 34 }),
  ]);
