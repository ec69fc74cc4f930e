import { countdown } from "#kit/bars";
import { node } from "#kit/build";
import { type RibbonColor, ribbon } from "#kit/panels";
import { ROW_WIDTH } from "./cards";

/** The heading of a section. */
export const sectionTitle = (name: string, title: string, color: RibbonColor) =>
  node(name, { width: ROW_WIDTH, height: 120 }, [
    ribbon("ribbon", title, { y: -8, width: 380, color, size: 34 }),
  ]);

/** The heading of a section, with the time until its products can be bought again. */
export const timedSectionTitle = (name: string, title: string, color: RibbonColor) =>
  node(name, { width: ROW_WIDTH, height: 200 }, [
    ribbon("ribbon", title, { y: 44, width: 380, color, size: 34 }),
    countdown("left", "", { y: -46, width: 300, height: 44 }),
  ]);
