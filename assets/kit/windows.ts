import type { Color } from "#engine/color";
import type { ComponentName } from "#engine/component";
import { type ComponentData, type NodeData, Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, KIT_FOLDER, label, type NodeOptions, nineSlice, node, part, sprite } from "./build";
import { roundButton } from "./buttons";
import { badge, panel, type RibbonColor, ribbon } from "./panels";
import { textStyles } from "./text";

export interface WindowOptions {
  width?: number;
  height?: number;
  /** Height of the panel's center above that of the screen. */
  y?: number;
  ribbon?: RibbonColor;
  /** Leaves out the close button in the corner. */
  hideClose?: boolean;
  /** Name of the panel's node, for screens that bind to it. */
  panelName?: string;
  titleName?: string;
  closeName?: string;
  /** Nodes behind the panel, such as figures that look over its edge. */
  behind?: NodeData[];
  above?: NodeData[];
  components?: ComponentData[];
}

/** A window over the scene, with a panel, a ribbon and a close button. Its children are on the panel. */
export function popUp(name: string, title: string, options: WindowOptions, children: NodeData[]): NodeData {
  const {
    width = 656,
    height = 800,
    y = 0,
    hideClose = false,
    behind = [],
    above = [],
    components,
  } = options;
  const { panelName = "window", titleName = "title:lab", closeName = "close:but" } = options;
  const ribbonWidth = Math.min(width - 120, 460);
  return node(name, { ...DESIGN_SIZE, components }, [
    ...behind,
    panel(panelName, { width, height, y }, [
      ...children,
      ...(title || options.titleName
        ? [
            ribbon("ribbon", title, {
              width: ribbonWidth,
              y: height / 2 + 2,
              color: options.ribbon,
              labelName: titleName,
            }),
          ]
        : []),
      ...(hideClose ? [] : [roundButton(closeName, "close", { x: width / 2 - 22, y: height / 2 - 22 })]),
    ]),
    ...above,
  ]);
}

/** An image that fills the screen, whatever its proportions. */
export const wallpaper = (
  name: string,
  path: string,
  options: { color?: Color; components?: ComponentData[] } = {},
) =>
  sprite(name, path, {
    ...DESIGN_SIZE,
    ...options,
    components: [part("Align", { cover: true }), ...(options.components ?? [])],
  });

export interface PageOptions {
  /** Path of the background image. */
  background?: string;
  ribbon?: RibbonColor;
  titleName?: string;
  /** Leaves out the back button. */
  hideBack?: boolean;
  /** Name of the button that explains the page. Without it, there is none. */
  helpName?: string;
  /** Nodes in front of everything else. */
  above?: NodeData[];
  components?: ComponentData[];
}

/**
 * A full-screen page with background, title and back button. Many have a `bottomSheet` for their controls.
 */
export function page(name: string, title: string, options: PageOptions, children: NodeData[]): NodeData {
  const {
    background = "images/background/hall",
    above = [],
    components = [],
    hideBack = false,
    helpName,
  } = options;
  return node(name, { ...DESIGN_SIZE, components: [fillScreen(), ...components] }, [
    wallpaper("background:spr", background),
    ...children,
    node("top", { width: 720, height: 120, y: 580, components: [part("nodeWidgetTop")] }, [
      ribbon("ribbon", title, {
        width: 420,
        y: 4,
        color: options.ribbon ?? "blue",
        labelName: options.titleName,
      }),
      ...(hideBack ? [] : [roundButton("back:but", "back", { x: -304, y: 0 })]),
      ...(helpName ? [roundButton(helpName, "info", { x: 304, width: 58 })] : []),
    ]),
    ...above,
  ]);
}

/** Curtains as wide as any screen, behind pages whose own scenery is only as wide as a phone. */
export function drapes(color: string, options: NodeOptions = { components: [fillScreen()] }) {
  return sprite("drapes", `${KIT_FOLDER}drapes`, { ...DESIGN_SIZE, mode: "tiled", color, ...options });
}

/**
 * Rays that extend beyond the corners of the screen. Their center is `above` units above that of the screen.
 */
export function rays(above = 0) {
  const beyond = part("Align", { left: "-25%", right: "-25%", top: "-25%", bottom: "-25%" });
  return node("light", { width: 1080, height: 1920, components: [beyond] }, [
    sprite("rays", `${KIT_FOLDER}rays`, {
      width: 1920,
      height: 1920,
      opacity: 90,
      components: [part("Align", { cover: true, centerY: above })],
    }),
  ]);
}

/** Keeps a node as large as the visible area. */
export function fillScreen() {
  return part("Align", { screen: true, left: 0, right: 0, top: 0, bottom: 0 });
}

/** Keeps a node as large as its parent. */
export function fill() {
  return part("Align", { left: 0, right: 0, top: 0, bottom: 0 });
}

/** An area that scrolls. Its content is in the node "view.content". */
export function scrollArea(
  name: string,
  options: NodeOptions & {
    horizontal?: boolean;
    /** Layout of the content. Without it, the code that fills the area has to set the content's size. */
    layout?: ComponentData;
    /** Length of the content, if it is known. */
    length?: number;
    values?: Record<string, unknown>;
  },
  children: NodeData[] = [],
): NodeData {
  const {
    width = 600,
    height = 600,
    horizontal = false,
    layout,
    length,
    values,
    components = [],
    ...nodeOptions
  } = options;
  const content = horizontal
    ? { anchorX: 0, anchorY: 0.5, x: -width / 2, width: length ?? width, height }
    : { anchorX: 0.5, anchorY: 1, y: height / 2, width, height: length ?? height };
  return node(
    name,
    {
      ...nodeOptions,
      width,
      height,
      components: [
        part("ScrollView", {
          content: ref("view.content"),
          horizontal,
          vertical: !horizontal,
          ...values,
        }),
        ...components,
      ],
    },
    [
      node("view", { width, height, components: [part("Mask"), fill()] }, [
        node("content", { ...content, components: layout && [layout] }, children),
      ]),
    ],
  );
}

/** A list of any length, which reuses its cells. The screen sets the entries, and `cell` shows one. */
export function table(
  name: string,
  cell: NodeData | (() => NodeData),
  options: NodeOptions & { horizontal?: boolean; values?: Record<string, unknown> },
): NodeData {
  const { values, ...nodeOptions } = options;
  const cellItemPrefab = new Prefab(typeof cell === "function" ? cell() : cell);
  const area = scrollArea(name, { ...nodeOptions, values: { cellItemPrefab, ...values } });
  const components = area.components?.map((component) =>
    component.type === "ScrollView" ? { ...component, type: "common_table_view" as const } : component,
  );
  return { ...area, components };
}

/** How much narrower than a tab its text is, to stay clear of the border. */
export const TAB_PADDING = 40;

export interface TabOptions extends NodeOptions {
  tabWidth?: number;
  /** Names of the tabs' nodes, instead of numbered ones. */
  names?: readonly string[];
  /** Height of the titles, for those with more than one line. */
  titleHeight?: number;
  /** Returns further nodes to show on a tab, such as a badge. `tab` is the tab's 0-based index. */
  tabExtras?: (tab: number) => NodeData[];
}

/** Paper tabs at the upper edge of a panel: toggles named "Toggle1", "Toggle2" and so on. */
export function tabs(name: string, titles: readonly string[], options: TabOptions = {}): NodeData {
  const { tabWidth = 170, names, titleHeight = 52, tabExtras, components = [], ...nodeOptions } = options;
  const width = tabWidth * titles.length;
  const titleSize = { width: tabWidth - TAB_PADDING, height: titleHeight };
  return node(
    name,
    { width, height: 78, ...nodeOptions, components: [part("ToggleContainer"), ...components] },
    titles.map((title, i) =>
      nineSlice(
        names?.[i] ?? `Toggle${i + 1}`,
        `${KIT_FOLDER}tab_off`,
        {
          x: (i - (titles.length - 1) / 2) * tabWidth,
          width: tabWidth,
          height: 78,
          components: [part("Toggle", { mark: ref("checked"), isChecked: i === 0 })],
        },
        [
          label("off:lab", title, textStyles.strong, { ...titleSize, y: -8, color: "#5a3220" }),
          nineSlice("checked", `${KIT_FOLDER}tab_on`, { width: tabWidth, height: 78 }, [
            label("on:lab", title, textStyles.strong, { ...titleSize, y: -6 }),
          ]),
          ...(tabExtras?.(i) ?? []),
        ],
      ),
    ),
  );
}

export interface PageTabsOptions extends Omit<TabOptions, "titleHeight"> {
  spacing?: number;
  /** Values of "tab_container". */
  values?: Record<string, unknown>;
}

/**
 * A row of buttons as tabs, named "tab1", "tab2" and so on, each with a "redpoint" unless `tabExtras` is given.
 * The node "pages" beside it shows the page of the selected tab.
 */
export function pageTabs(
  titles: readonly string[],
  pages: readonly ComponentName[],
  options: PageTabsOptions,
): NodeData {
  const { tabWidth = 171, spacing = 2, names, tabExtras, values, components = [], ...nodeOptions } = options;
  const { height = 82 } = nodeOptions;
  const size = { width: tabWidth, height };
  const redpoint = { x: tabWidth / 2 - 14, y: height / 2 - 12, width: 34, height: 34, active: false };
  return node(
    "tabs",
    {
      width: 692,
      height,
      ...nodeOptions,
      components: [
        part("Layout", { type: "row", spacing }),
        part("tab_container", {
          spf_normal: `${KIT_FOLDER}tab_off`,
          spf_selected: `${KIT_FOLDER}tab_on`,
          node_content: ref("^pages"),
          names_page_script: pages,
          ...values,
        }),
        ...components,
      ],
    },
    titles.map((title, i) =>
      node(names?.[i] ?? `tab${i + 1}`, { ...size, components: [part("Button")] }, [
        nineSlice("spr_tab", `${KIT_FOLDER}tab_off`, size),
        label("lbl_title", title, textStyles.smallButton, {
          y: -4,
          width: tabWidth - TAB_PADDING,
          height: 56,
        }),
        ...(tabExtras?.(i) ?? [badge("redpoint", redpoint)]),
      ]),
    ),
  );
}
