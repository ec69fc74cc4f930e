import type { Color } from "#engine/color";

/** The text in the middle shows while the value at the path is true, the last one while it is not. */
export type ToggleTitle = [path: [holder: object, ...names: string[]], on: string, off: string];

/** One line of the debug menu; with a list it opens a further page. */
export interface DebugEntry {
  title: string | (() => string) | ToggleTitle;
  /** White when absent. */
  titleColor?: Color | (() => Color);
  /** A text that it returns is shown beside the menu. */
  callfunc?(item?: unknown): unknown;
  list?: DebugEntry[];
}

/** The debug menu. */
export const DebugList: DebugEntry[] = [];

function findInTree(entries: DebugEntry[], title: string): DebugEntry | undefined {
  for (const entry of entries) {
    const found = entry.title === title ? entry : findInTree(entry.list ?? [], title);
    if (found) return found;
  }
  return undefined;
}

/** "Parent.Child" names a group inside another one. */
function splitGroup(group: string) {
  const [parent, child] = group.split(".");
  return { parent, child };
}

function insert(list: DebugEntry[], entries: DebugEntry[], front: boolean) {
  if (front) list.unshift(...entries);
  else list.push(...entries);
  return list.length;
}

/**
 * Adds entries to the menu, or to a group of it, which is made when it is not there. `front` puts what is new
 * on the first page before the rest; `clear` empties the group first. Returns the length of the list.
 */
export function regDebugList(entries: DebugEntry[], group?: string, front = false, clear = false): number {
  if (!group) return insert(DebugList, entries, front);
  const { parent, child } = splitGroup(group);
  if (child) {
    const holder = findInTree(DebugList, parent);
    const made: DebugEntry = { title: child, list: [...entries] };
    if (!holder) regDebugList([made], parent, front);
    else if (holder.list) holder.list.push(made);
    else holder.list = [made];
    return entries.length;
  }
  let entry = DebugList.findLast((other) => other.title === group);
  if (!entry) {
    entry = { title: group };
    insert(DebugList, [entry], front);
  }
  if (clear || !entry.list) entry.list = [];
  return entry.list.push(...entries);
}

export function delDebugList(group: string) {
  const { parent, child } = splitGroup(group);
  const list = child ? findInTree(DebugList, parent)?.list : DebugList;
  const at = list?.findIndex((entry) => entry.title === (child ?? parent)) ?? -1;
  if (at >= 0) list?.splice(at, 1);
}
