import { sprite } from "#kit/build";
import { decorationCell } from "#kit/decorations";

export default () =>
  decorationCell("headframe_item", { width: 140, height: 132 }, [
    sprite("face", "images/hall/decorate/head", { y: 2, width: 60, height: 60 }),
    sprite("picture", "", { y: 2, width: 122, height: 122 }),
  ]);
