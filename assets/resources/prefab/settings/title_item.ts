import { sprite } from "#kit/build";
import { decorationCell } from "#kit/decorations";

export default () =>
  decorationCell("title_item", { width: 288, height: 102 }, [
    sprite("picture", "", { y: 2, width: 260, height: 46 }),
  ]);
