import { label, nineSlice, node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { outlined } from "#kit/text";
import { gloopTile } from "./personal_role_handbook_overview_item";

export default () =>
  gloopTile("personal_role_handbook_item", [
    label("name:lab", "", "quiet", { y: -70, width: 124, height: 30 }),
    nineSlice("activate", "images/kit/fill_green", { y: -38, width: 104, height: 28 }, [
      label("text:lab", "i18n_74", outlined(17), { width: 96, height: 24 }),
    ]),
    node("btn", { width: 104, height: 104, components: [pressable()] }),
  ]);
