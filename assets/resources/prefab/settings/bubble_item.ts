import { label, nineSlice } from "#kit/build";
import { decorationCell } from "#kit/decorations";

export default () =>
  decorationCell("bubble_item", { width: 189, height: 112 }, [
    nineSlice("picture", "", { y: 4, width: 156, height: 72 }),
    label("text:lab", "i18n_31080001", "text", { y: 4, width: 120, height: 40 }),
  ]);
