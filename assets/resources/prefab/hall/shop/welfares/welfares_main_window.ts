import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { outlined } from "#kit/text";
import { page, pageTabs } from "#kit/windows";
import { PAGE_SIZE } from "./parts";

const TITLES = ["i18n_277", "i18n_278", "i18n_279", "i18n_280"];
const PAGES = [
  "daily_discount_view",
  "cumulative_recharge_view",
  "fund_view",
  "privilege_cards_view",
] as const;
const TABS_TOP = 132;
/**
 * Distances of the pages from the upper and the lower edge of the screen. They leave space for tabs and
 * buttons.
 */
const PAGE_MARGINS = { top: 218, bottom: 104 };
const BUTTON_SIZE = { width: 300, height: 92 };

const line = (name: string, y: number, size: number) =>
  label(name, "", outlined(size), { y, width: BUTTON_SIZE.width - 40, height: size * 1.3 });

const formerPrice = node("former", { x: -64, y: -20, width: 120, height: 32 }, [
  label("price:lab", "", outlined(22), { width: 120, height: 30 }),
  node("line", { width: 96, height: 4, components: [part("Sprite", { frame: "images/kit/white" })] }),
]);

export default () =>
  page("welfares_main_window", "i18n_1202", { background: "images/background/shop", ribbon: "orange" }, [
    node("pages", { ...PAGE_MARGINS, pinned: true, width: PAGE_SIZE.width }),
    pageTabs(TITLES, PAGES, { top: TABS_TOP, pinned: true }),
    node(
      "bottom",
      {
        bottom: 4,
        pinned: true,
        width: 692,
        height: 100,
        components: [part("Layout", { type: "row", spacing: 24 })],
      },
      [
        button("pass:but", "orange", "", {
          ...BUTTON_SIZE,
          pays: false,
          extra: [line("name:lab", 16, 28), line("price:lab", -18, 24)],
        }),
        button("buyAll:but", "orange", "", {
          ...BUTTON_SIZE,
          pays: false,
          extra: [
            label("text:lab", "i18n_31210005", outlined(28), {
              y: 16,
              width: BUTTON_SIZE.width - 40,
              height: 36,
            }),
            formerPrice,
            label("price:lab", "", outlined(26), { x: 60, y: -20, width: 120, height: 34 }),
          ],
        }),
        button("exchange:but", "blue", "i18n_31070001", BUTTON_SIZE),
      ],
    ),
  ]);
