import type { ComponentName } from "#engine/component";
import { ref } from "#engine/prefab";
import { label, type NodeOptions, node, part, sliced } from "#kit/build";
import { badge } from "#kit/panels";
import { texts } from "#kit/text";
import { TAB_RIM } from "#kit/windows";

/** A row of tabs whose pages live in "pages" beside it. */
export const pageTabs = (
  titles: readonly string[],
  pages: readonly ComponentName[],
  { components = [], ...place }: NodeOptions,
  height = 82,
) => {
  const width = Math.floor(692 / titles.length) - 2;
  return node(
    "tabs",
    {
      ...place,
      width: 692,
      height,
      components: [
        part("Layout", { type: "row", spacing: 2 }),
        part("tab_container", {
          spf_normal: "images/kit/tab_off",
          spf_selected: "images/kit/tab_on",
          node_content: ref("^pages"),
          names_page_script: pages,
        }),
        ...components,
      ],
    },
    titles.map((title, index) =>
      node(`tab${index + 1}`, { width, height, components: [part("Button")] }, [
        sliced("spr_tab", "images/kit/tab_off", { width, height }),
        label("lbl_title", title, texts.smallButton, { y: -4, width: width - TAB_RIM, height: 56 }),
        badge("redpoint", { x: width / 2 - 14, y: height / 2 - 12, width: 34, height: 34, active: false }),
      ]),
    ),
  );
};
