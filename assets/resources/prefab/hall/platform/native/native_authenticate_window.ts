import { field } from "#kit/bars";
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 640;
const HEIGHT = 540;
const FIELD_OPTIONS = { right: 36, width: 420, height: 76 };

const caption = (name: string, text: string, top: number) =>
  label(name, text, "strong", { left: 36, top, width: 140, height: 40 });

export default () =>
  popUp("native_authenticate_window", "i18n_259", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    label("explanation:lab", "i18n_260", "text", { top: 70, width: WIDTH - 80, height: 120, lineHeight: 36 }),
    caption("nameCaption:lab", "i18n_263", 224),
    field("name", "i18n_261", { top: 206, ...FIELD_OPTIONS }),
    caption("numberCaption:lab", "i18n_264", 318),
    field("number", "i18n_262", { top: 300, ...FIELD_OPTIONS, maxLength: 18 }),
    button("verify:but", "green", "i18n_265", { bottom: 34, width: 320, height: 96 }),
  ]);
