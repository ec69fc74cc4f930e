import type { Color } from "#engine/color";
import type { ComponentName } from "#engine/component";
import { type ComponentData, type NodeData, Prefab, ref } from "#engine/prefab";
import { label, type NodeOptions, node, part, SCREEN, sliced, sprite } from "./build";
import { roundButton } from "./buttons";
import { badge, panel, type RibbonColor, ribbon } from "./panels";
import { texts } from "./text";

const KIT = "images/kit/";

export interface WindowOptions {
  width?: number;
  height?: number;
  /** Middle of the panel from the middle of the screen. */
  y?: number;
  ribbon?: RibbonColor;
  /** No cross in the corner. */
  closeless?: boolean;
  /** Name of the panel's node; screens bind it. */
  panelName?: string;
  titleName?: string;
  closeName?: string;
  /** Nodes beside the panel: figures that look over its edge come before it. */
  behind?: NodeData[];
  above?: NodeData[];
  components?: ComponentData[];
}

/** A window that pops up over the scene: panel, ribbon, cross. Its children stand on the panel. */
export function popUp(name: string, title: string, options: WindowOptions, children: NodeData[]): NodeData {
  const {
    width = 656,
    height = 800,
    y = 0,
    closeless = false,
    behind = [],
    above = [],
    components,
  } = options;
  const { panelName = "window", titleName = "title:lab", closeName = "close:but" } = options;
  const ribbonWidth = Math.min(width - 120, 460);
  return node(name, { ...SCREEN, components }, [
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
      ...(closeless ? [] : [roundButton(closeName, "close", { x: width / 2 - 22, y: height / 2 - 22 })]),
    ]),
    ...above,
  ]);
}

/** A picture that fills the screen, whatever its shape. */
export const wallpaper = (
  name: string,
  path: string,
  options: { color?: Color; components?: ComponentData[] } = {},
) =>
  sprite(name, path, {
    ...SCREEN,
    ...options,
    components: [part("Align", { cover: true }), ...(options.components ?? [])],
  });

export interface PageOptions {
  /** Path of the picture behind everything. */
  background?: string;
  ribbon?: RibbonColor;
  titleName?: string;
  /** The way back is elsewhere. */
  backless?: boolean;
  /** Of a button that explains the page, where there is one. */
  helpName?: string;
  /** Over all of it. */
  above?: NodeData[];
  components?: ComponentData[];
}

/** A page as large as the screen: background, title and way back. Many have a `sheet` below for what can be done. */
export function page(name: string, title: string, options: PageOptions, children: NodeData[]): NodeData {
  const {
    background = "images/background/hall",
    above = [],
    components = [],
    backless = false,
    helpName,
  } = options;
  return node(name, { ...SCREEN, components: [fillScreen(), ...components] }, [
    wallpaper("background:spr", background),
    ...children,
    node("top", { width: 720, height: 120, y: 580, components: [part("nodeWidgetTop")] }, [
      ribbon("ribbon", title, {
        width: 420,
        y: 4,
        color: options.ribbon ?? "blue",
        labelName: options.titleName,
      }),
      ...(backless ? [] : [roundButton("back:but", "back", { x: -304, y: 0 })]),
      ...(helpName ? [roundButton(helpName, "info", { x: 304, width: 58 })] : []),
    ]),
    ...above,
  ]);
}

/** Curtains as wide as any screen, behind pages whose own scenery ends where a phone does. */
export function drapes(color: string, options: NodeOptions = { components: [fillScreen()] }) {
  return sprite("drapes", `${KIT}drapes`, { ...SCREEN, mode: "tiled", color, ...options });
}

/** Rays from the middle of the screen, or from so far above it, to beyond its corners. */
export function rays(above = 0) {
  const beyond = part("Align", { left: "-25%", right: "-25%", top: "-25%", bottom: "-25%" });
  return node("light", { width: 1080, height: 1920, components: [beyond] }, [
    sprite("rays", `${KIT}rays`, {
      width: 1920,
      height: 1920,
      opacity: 90,
      components: [part("Align", { cover: true, centerY: above })],
    }),
  ]);
}

/** Keeps a node as large as what is visible. */
export function fillScreen() {
  return part("Align", { screen: true, left: 0, right: 0, top: 0, bottom: 0 });
}

/** Keeps a node as large as its parent. */
export function fill() {
  return part("Align", { left: 0, right: 0, top: 0, bottom: 0 });
}

/** An area that scrolls; the list's cells are put into "view/content". */
export function scrollArea(
  name: string,
  options: NodeOptions & {
    horizontal?: boolean;
    /** Stands on the content: without it, whoever fills the area says how large that is. */
    layout?: ComponentData;
    /** Of the content, where it is known. */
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
    ...place
  } = options;
  const content = horizontal
    ? { anchorX: 0, anchorY: 0.5, x: -width / 2, width: length ?? width, height }
    : { anchorX: 0.5, anchorY: 1, y: height / 2, width, height: length ?? height };
  return node(
    name,
    {
      ...place,
      width,
      height,
      components: [
        part("ScrollView", {
          content: ref("view/content"),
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

/** A list of any length, which uses its cells again: whoever fills it gives the entries, `cell` draws one. */
export function table(
  name: string,
  cell: NodeData | (() => NodeData),
  options: NodeOptions & { horizontal?: boolean; values?: Record<string, unknown> },
): NodeData {
  const { values, ...place } = options;
  const cellItemPrefab = new Prefab(typeof cell === "function" ? cell() : cell);
  const area = scrollArea(name, { ...place, values: { cellItemPrefab, ...values } });
  const components = area.components?.map((own) =>
    own.type === "ScrollView" ? { ...own, type: "common_table_view" as const } : own,
  );
  return { ...area, components };
}

/** Words on a tab stay so much narrower than it is: then they keep clear of its frame. */
export const TAB_RIM = 40;

export interface TabOptions extends NodeOptions {
  tabWidth?: number;
  /** Of the tabs' nodes, in place of counted ones. */
  names?: readonly string[];
  /** Room for more than one line. */
  titleHeight?: number;
  /** What stands on a tab beside its title; they are counted from 0. */
  signs?: (tab: number) => NodeData[];
}

/** Paper tabs that stand on a panel's upper edge: one toggle each, "Toggle1" and on. */
export function tabs(name: string, titles: readonly string[], options: TabOptions = {}): NodeData {
  const { tabWidth = 170, names, titleHeight = 52, signs, components = [], ...place } = options;
  const width = tabWidth * titles.length;
  const room = { width: tabWidth - TAB_RIM, height: titleHeight };
  return node(
    name,
    { width, height: 78, ...place, components: [part("ToggleContainer"), ...components] },
    titles.map((title, i) =>
      sliced(
        names?.[i] ?? `Toggle${i + 1}`,
        `${KIT}tab_off`,
        {
          x: (i - (titles.length - 1) / 2) * tabWidth,
          width: tabWidth,
          height: 78,
          components: [part("Toggle", { mark: ref("checked"), isChecked: i === 0 })],
        },
        [
          label("off:lab", title, texts.strong, { ...room, y: -8, color: "#5a3220" }),
          sliced("checked", `${KIT}tab_on`, { width: tabWidth, height: 78 }, [
            label("on:lab", title, texts.strong, { ...room, y: -6 }),
          ]),
          ...(signs?.(i) ?? []),
        ],
      ),
    ),
  );
}

export interface PageTabsOptions extends Omit<TabOptions, "titleHeight"> {
  spacing?: number;
  /** Of "tab_container". */
  values?: Record<string, unknown>;
}

/**
 * A row of buttons as tabs, "tab1" and on, each with a "redpoint" unless `signs` says otherwise; "pages" beside it
 * takes the page of the chosen one.
 */
export function pageTabs(
  titles: readonly string[],
  pages: readonly ComponentName[],
  options: PageTabsOptions,
): NodeData {
  const { tabWidth = 171, spacing = 2, names, signs, values, components = [], ...place } = options;
  const { height = 82 } = place;
  const size = { width: tabWidth, height };
  const redpoint = { x: tabWidth / 2 - 14, y: height / 2 - 12, width: 34, height: 34, active: false };
  return node(
    "tabs",
    {
      width: 692,
      height,
      ...place,
      components: [
        part("Layout", { type: "row", spacing }),
        part("tab_container", {
          spf_normal: `${KIT}tab_off`,
          spf_selected: `${KIT}tab_on`,
          node_content: ref("^pages"),
          names_page_script: pages,
          ...values,
        }),
        ...components,
      ],
    },
    titles.map((title, i) =>
      node(names?.[i] ?? `tab${i + 1}`, { ...size, components: [part("Button")] }, [
        sliced("spr_tab", `${KIT}tab_off`, size),
        label("lbl_title", title, texts.smallButton, { y: -4, width: tabWidth - TAB_RIM, height: 56 }),
        ...(signs?.(i) ?? [badge("redpoint", redpoint)]),
      ]),
    ),
  );
}
