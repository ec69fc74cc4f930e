import { label, node, sprite } from "#kit/build";
import { card } from "#kit/panels";
import { COMMUNITY_SIZE, community } from "./linkage86_community";
import { PAGE_SIZE, pipFigure, skyBackdrop } from "./parts";

const BANNER_HEIGHT = PAGE_SIZE.height - COMMUNITY_SIZE.height - 46;

export default () =>
  node("linkage86_tab2_hw_window", PAGE_SIZE, [
    skyBackdrop("banner1", { top: 0, width: PAGE_SIZE.width, height: BANNER_HEIGHT }, [
      pipFigure({ x: -226, y: -120, scale: 1.3 }),
      label("title:lab", "i18n_31660001", "title", { top: 14, width: PAGE_SIZE.width - 80, height: 56 }),
    ]),
    card("reward", { x: 92, top: 96, width: 416, height: 190 }, [
      sprite("code", "images/icon/gift_code", { left: 16, width: 120, height: 120 }),
      label("text:lab", "i18n_1195", "strong", { right: 20, width: 230, height: 150, lineHeight: 34 }),
    ]),
    node("banner2", { bottom: 18, ...COMMUNITY_SIZE }, [community("linkage86_community", {})]),
  ]);
