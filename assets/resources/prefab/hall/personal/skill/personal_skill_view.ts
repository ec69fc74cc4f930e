import { node } from "#kit/build";
import { badgedButton, button } from "#kit/buttons";
import { slotRow, wornButton, wornPage } from "#kit/gear";

const slotNames = [1, 2, 3, 4, 5, 6].map((slot) => `skill_item${slot}`);

const slotBoard = node("content_bg1", { top: 0, pinned: true, width: 704, height: 186 }, [
  slotRow("layout", slotNames),
]);

/** The skill books, as a page of the personal screen. */
export default () =>
  wornPage(
    "personal_skill_view",
    "i18n_29",
    [slotBoard],
    [
      badgedButton("btn_enhance_all", "green", "i18n_98", wornButton(-1)),
      badgedButton("btn_onekey", "blue", "i18n_8000274", wornButton(1)),
      button("btn_pub", "orange", "i18n_97", { ...wornButton(1), pays: false }),
    ],
    "personal_skill_cell",
  );
