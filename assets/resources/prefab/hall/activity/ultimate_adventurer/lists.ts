import type { NodeData } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { LIST_WIDTH } from "./rows";

const HEIGHT = 860;

/** A window of the event with a list and the remaining time. */
export const listWindow = (name: string, title: string, cell: () => NodeData, extraNodes: NodeData[] = []) =>
  popUp(name, title, { width: 700, height: HEIGHT }, [
    countdown("time", "", { y: HEIGHT / 2 - 78, width: 220, height: 44 }),
    inner("field", { bottom: 34, width: LIST_WIDTH + 16, height: HEIGHT - 140 }),
    table("list", cell, {
      bottom: 40,
      width: LIST_WIDTH,
      height: HEIGHT - 152,
      values: { spacing: 8, PaddingUp: 6, PaddingDown: 6 },
    }),
    ...extraNodes,
  ]);
