import { DESIGN_SIZE, node, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { badge } from "#kit/panels";
import { fill, page, pageTabs, rays, wallpaper } from "#kit/windows";

const TITLES = ["i18n_13449", "i18n_13450", "i18n_15391"];
const PAGES = ["draw_role_forever_view", "draw_role_legend_view", "role_temple_view"] as const;

const tabMarks = () => [
  sprite("lock", "images/icon/lock", { x: 96, y: 30, width: 38, height: 38, active: false }),
  badge("redpoint", { x: 98, y: 30, width: 34, height: 34, active: false }),
];

export default () =>
  page("draw_role_main_window", "i18n_272", { background: "images/kit/white", ribbon: "red" }, [
    wallpaper("wall", "images/kit/white", { color: palette.purple }),
    rays(),
    node("pages", { ...DESIGN_SIZE, components: [fill()] }),
    pageTabs(TITLES, PAGES, {
      top: 115,
      pinned: true,
      tabWidth: 226,
      spacing: 6,
      names: ["toggle0", "toggle1", "toggle2"],
      tabExtras: tabMarks,
      values: { idx_default_tab: -1 },
    }),
  ]);
