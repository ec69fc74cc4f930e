import { label, node } from "#kit/build";
import { COMMUNITY_SIZE, community } from "./linkage86_community";
import { fan, PAGE_SIZE, pipFigure, skyBackdrop } from "./parts";

const BANNER_HEIGHT = PAGE_SIZE.height - COMMUNITY_SIZE.height - 46;

export default () =>
  node("linkage86_tab1_hw_window", PAGE_SIZE, [
    node("banner1", PAGE_SIZE, [
      skyBackdrop("stage", { top: 0, width: PAGE_SIZE.width, height: BANNER_HEIGHT }, [
        fan(["11061006", "11041013", "11061040"], { x: 130, y: -34, cardWidth: 132 }),
        pipFigure({ x: -170, y: -126, scale: 1.5 }),
        label("title:lab", "i18n_31660001", "title", { top: 14, width: PAGE_SIZE.width - 80, height: 56 }),
      ]),
      community("community", { y: (COMMUNITY_SIZE.height - PAGE_SIZE.height) / 2 + 18 }),
    ]),
  ]);
