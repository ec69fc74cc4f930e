import { sprite } from "#kit/build";
import { decorationCell } from "#kit/decorations";

export default () =>
  decorationCell("head_item", { width: 140, height: 132 }, [
    sprite("picture", "", { y: 2, width: 104, height: 104 }),
  ]);
