import { node, part } from "#kit/build";
import { pageTabs } from "#kit/windows";
import { CARD_SIZE } from "./card_page";
import { PAGE_SIZE } from "./parts";

const TITLES = ["i18n_295", "i18n_296", "i18n_297", "i18n_291"];
const PAGES = ["privilege_card", "privilege_card", "privilege_card", "welfare_card"] as const;

export default () =>
  node(
    "privilege_cards_view",
    { ...PAGE_SIZE, top: 0, pinned: true, components: [part("privilege_cards_view")] },
    [node("pages", { bottom: 0, ...CARD_SIZE }), pageTabs(TITLES, PAGES, { top: 0, height: 70 })],
  );
