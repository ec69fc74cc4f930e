import { ref } from "#engine/prefab";
import { label, node, part, SCREEN, sliced, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { badge } from "#kit/panels";
import { texts } from "#kit/text";
import { fill, page, rays, TAB_RIM, wallpaper } from "#kit/windows";

const TAB = { width: 226, height: 82 };
const TITLES = ["i18n_13449", "i18n_13450", "i18n_15391"];
const PAGES = ["draw_role_forever_view", "draw_role_legend_view", "role_temple_view"] as const;

const toggle = (title: string, place: number) =>
  node(`toggle${place}`, { ...TAB, components: [part("Button")] }, [
    sliced("spr_tab", "images/kit/tab_off", TAB),
    label("lbl_title", title, texts.smallButton, { y: -4, width: TAB.width - TAB_RIM, height: 56 }),
    sprite("lock", "images/icon/lock", { x: 96, y: 30, width: 38, height: 38, active: false }),
    badge("redpoint", { x: 98, y: 30, width: 34, height: 34, active: false }),
  ]);

export default () =>
  page("draw_role_main_window", "i18n_272", { background: "images/kit/white", ribbon: "red" }, [
    wallpaper("wall", "images/kit/white", { color: palette.purple }),
    rays(),
    node("pages", { ...SCREEN, components: [fill()] }),
    node(
      "tabs",
      {
        top: 115,
        stays: true,
        width: 692,
        height: TAB.height,
        components: [
          part("Layout", { type: "row", spacing: 6 }),
          part("tab_container", {
            spf_normal: "images/kit/tab_off",
            spf_selected: "images/kit/tab_on",
            idx_default_tab: -1,
            node_content: ref("^pages"),
            names_page_script: PAGES,
          }),
        ],
      },
      TITLES.map(toggle),
    ),
  ]);
