import { label, nineSlice, node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { row } from "#kit/panels";

const SIZE = { width: 184, height: 92 };
const NAME_SIZE = { width: SIZE.width - 24, height: 64 };

export default () =>
  node("server_group_item", SIZE, [
    row("normal", { ...SIZE, components: [pressable()] }, [
      label("name:lab", "i18n_1157", "strong", NAME_SIZE),
    ]),
    nineSlice("selected", "images/kit/button_yellow", { ...SIZE, active: false }, [
      label("name:lab", "i18n_1157", "strong", { ...NAME_SIZE, y: 4 }),
    ]),
  ]);
