import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { tickBox } from "#kit/toggles";
import { popUp } from "#kit/windows";

const itemTile = (name: string, x: number, icon: string) =>
  inner(name, { x, y: 34, width: 200, height: 150 }, [
    sprite("icon:spr", icon, { y: 18, width: 92, height: 92 }),
    label("count:lab", "", "strong", { y: -48, width: 180, height: 36 }),
  ]);

export default () =>
  popUp("zhtw_draw_hint_window", "i18n_3", { width: 600, height: 520, hideClose: true }, [
    label("text", "i18n_13346", "text", { top: 66, width: 520, height: 76 }),
    itemTile("ticket", 130, "images/item/item_11024102"),
    itemTile("price", -130, "images/item/item_11011001"),
    sprite("arrow", "images/icon/arrow_right", { y: 34, width: 44, height: 44 }),
    tickBox("never", { x: -190, y: -92, width: 48 }),
    label("never_text", "i18n_9960", "quiet", { left: 144, y: -92, width: 380, height: 40 }),
    button("cancel:but", "red", "i18n_136", { x: -138, bottom: 32 }),
    button("ok:but", "green", "i18n_27", { x: 138, bottom: 32, pays: true }),
  ]);
