import { label, nineSlice } from "#kit/build";
import { inner } from "#kit/panels";

export const LINE_SIZE = { width: 282, height: 50 };

export default () =>
  inner("shop_vip_add_item", LINE_SIZE, [
    label("name:lab", "", "label", { left: 12, width: 196, height: 30 }),
    label("value:lab", "", "gain", { right: 12, width: 60, height: 32, align: "right" }),
    nineSlice("new", "images/kit/badge", { left: -10, top: -18, width: 62, height: 30, active: false }, [
      label("text:lab", "i18n_31130002", "brightTiny", { width: 52, height: 24 }),
    ]),
  ]);
