import { label } from "#kit/build";
import { resultWindow } from "./result_parts";

export default () =>
  resultWindow("dungeon_result_window", "i18n_336", 530, [
    label("more:lab", "i18n_341", "gain", { top: 158, width: 400, height: 34 }),
  ]);
