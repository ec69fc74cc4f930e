import { bar } from "#kit/bars";
import { label, type NodeOptions, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { textStyles } from "#kit/text";

const DISC_WIDTH = 112;
const disc = (name: string, color: string) =>
  sprite(name, `images/kit/round_${color}`, {
    width: DISC_WIDTH,
    height: DISC_WIDTH,
    active: name === "unlock",
  });

/**
 * A node of the research tree. The tree may move the content of its layers to shared nodes, so that all nodes
 * are drawn together.
 */
export const techCircle = (name: string, options: NodeOptions = {}) =>
  node(name, { width: 124, height: 130, components: [pressable()], ...options }, [
    sprite("select", "images/kit/skill_ring", { width: 152, height: 152, active: false }),
    node("bg", { width: DISC_WIDTH, height: DISC_WIDTH }, [
      disc("unlock", "blue"),
      disc("researching", "purple"),
      disc("complete", "yellow"),
    ]),
    bar("stage", { y: -52, width: 108, height: 32, color: "green" }),
    node("top_center", { y: 54 }),
    sprite("clock", "images/icon/clock", { x: -48, y: 46, width: 46, height: 46, active: false }),
    node("icon_layer", { width: DISC_WIDTH, height: DISC_WIDTH }, [
      sprite("icon:spr", "", { y: 6, width: 74, height: 74 }),
      badge("redpoint", { x: 46, y: 44, width: 36, height: 36, active: false }),
    ]),
    node("label_layer", { width: DISC_WIDTH, height: DISC_WIDTH }, [
      label("stage:lab", "", textStyles.brightTiny, { y: -51, width: 96, height: 28 }),
    ]),
    nineSlice("cd", "images/kit/pill", { y: -92, width: 150, height: 36, active: false }, [
      label("time:lab", "", textStyles.brightTiny, { width: 134, height: 28 }),
    ]),
  ]);

export default () => techCircle("research_tech_circle");
