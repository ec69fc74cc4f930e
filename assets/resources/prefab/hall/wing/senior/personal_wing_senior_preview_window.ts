import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { LIST_WIDTH, wingList } from "../lists";

const LIST_SIZE = { width: LIST_WIDTH + 12, height: 800 };

export default () =>
  popUp(
    "personal_wing_senior_preview_window",
    "i18n_15705",
    { width: 704, height: 1040, ribbon: "purple", panelName: "windowNode" },
    [
      inner("shelf", { top: 58, width: 656, height: LIST_SIZE.height + 12 }),
      wingList("list", { top: 64, ...LIST_SIZE }),
      label("none", "i18n_498", "quiet", { y: 60, width: 300 }),
      button("btn_detail", "green", "i18n_15708", { bottom: 36, width: 320, height: 104, size: 36 }),
    ],
  );
