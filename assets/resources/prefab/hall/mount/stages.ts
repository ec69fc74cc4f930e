import { type NodeData, ref } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, part, richText, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";

/** Size of a page in the windows for mounts and wings. */
export const PAGE_SIZE = { width: 644, height: 956 };

/**
 * A stage with curtains and figures to browse, for "figure_pages" to fill. `children` are in front of the
 * figures.
 */
export const figureStage = (
  name: string,
  options: NodeOptions & { width: number; height: number },
  children: NodeData[],
) => {
  const { width, height } = options;
  const size = { width, height };
  return node(name, options, [
    nineSlice("frame", "images/kit/frame_yellow", { width: width + 8, height: height + 8 }),
    node("view", { width: width - 18, height: height - 18, components: [part("Mask")] }, [
      sprite("curtains", "images/hall/role/stage", { y: 16, width: 724, height: 604 }),
    ]),
    node("pageView:pag", { ...size, components: [part("PageView", { content: ref("view.content") })] }, [
      node("view", { width: width - 18, height: height - 18, components: [part("Mask")] }, [
        node("content", { x: 9 - width / 2, anchorX: 0, ...size }),
      ]),
    ]),
    roundButton("btn_prev", "back", { left: 10, width: 60 }),
    roundButton("btn_next", "next", { right: 10, width: 60 }),
    ...children,
  ]);
};

/** The name of the figure that stands in front of the curtains. */
export const nameBoard = (name: string, labelName: string, options: NodeOptions & { width: number }) =>
  nineSlice(name, "images/kit/ribbon_purple", { height: 62, ...options }, [
    label(labelName, "", outlined(30), { y: 3, width: options.width - 110, height: 46 }),
  ]);

/** The skill of a mount or a wing that has stars, for "star_skill" to fill. */
export const starSkill = (name: string, options: NodeOptions & { width: number; height: number }) => {
  const textWidth = options.width - 166;
  return nineSlice(name, "images/kit/fill_blue", options, [
    sprite("bg", "images/item/skill_level_1", { left: 18, width: 112, height: 112 }),
    sprite("icon", "", { left: 40, width: 68, height: 68 }),
    node("name", { left: 148, top: 12, width: textWidth, height: 52 }, [
      label("name:lab", "", outlined(27), { left: 0, width: textWidth - 66 }),
      roundButton("magnifier:but", "blue", { right: 0, width: 52, icon: "images/icon/search" }),
    ]),
    richText("des:ric", outlined(22), { left: 148, top: 70, maxWidth: textWidth, lineHeight: 28 }),
  ]);
};

/** The bonuses of the current star and of the next one, for "star_bonus" to fill. */
export const starBonus = (name: string, options: NodeOptions & { width: number }) =>
  inner(name, { height: 64, tone: "leaf", ...options }, [
    label("propName:lab", "", "strong", { left: 24, width: options.width - 330 }),
    label("propValue:lab", "", "strong", { right: 190, width: 110 }),
    sprite("up_arrow", "images/icon/arrow_right", { right: 144, width: 36, height: 36 }),
    label("nextPropValue:lab", "", "gain", { right: 20, width: 116 }),
  ]);
