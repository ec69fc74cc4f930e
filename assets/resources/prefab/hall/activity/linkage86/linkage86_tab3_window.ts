import { label, node } from "#kit/build";
import { inner } from "#kit/panels";
import { table } from "#kit/windows";
import offer from "./linkage86_tab3_item";
import { fan, PAGE_SIZE, pipFigure, skyBackdrop } from "./parts";

const BANNER_HEIGHT = 210;
const LIST_SIZE = { width: PAGE_SIZE.width, height: PAGE_SIZE.height - BANNER_HEIGHT - 12 };

export default () =>
  node("linkage86_tab3_window", PAGE_SIZE, [
    skyBackdrop("banner", { top: 0, width: PAGE_SIZE.width, height: BANNER_HEIGHT }, [
      fan(["11061018", "11041006", "11061034"], { x: 210, y: -20, cardWidth: 96 }),
      pipFigure({ x: -240, y: -84, scale: 1.15 }),
      label("title:lab", "i18n_31660005", "title", { x: -34, width: 236, height: 110, lineHeight: 50 }),
    ]),
    inner("board", { bottom: 0, ...LIST_SIZE }),
    table("list", offer, {
      bottom: 6,
      width: LIST_SIZE.width - 12,
      height: LIST_SIZE.height - 12,
      values: { spacing: 10, PaddingUp: 8, PaddingDown: 8 },
    }),
  ]);
