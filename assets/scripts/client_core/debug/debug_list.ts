import type { Color } from "#engine/color";

/** Title of a switch: `on` is shown while the value at the path is true, otherwise `off`. */
export type ToggleTitle = [path: [holder: object, ...names: string[]], on: string, off: string];

/** One line of the debug menu. With `list` it opens another page. */
export interface DebugEntry {
  title: string | (() => string) | ToggleTitle;
  /** White by default. */
  titleColor?: Color | (() => Color);
  /** Called on a tap. A returned text is shown next to the menu. */
  callfunc?(item?: unknown): unknown;
  list?: DebugEntry[];
}

export const DebugList: DebugEntry[] = [];

function findInTree(entries: DebugEntry[], title: string): DebugEntry | undefined {
  for (const entry of entries) {
    const found = entry.title === title ? entry : findInTree(entry.list ?? [], title);
    if (found) return found;
  }
  return undefined;
}

/** Splits the name of a group. "Parent.Child" is a group within another group. */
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
 * Adds entries to the menu or to a group, which is created if needed. With `isInFront`, new entries of the
 * first page come before the others; with `clear`, the group is emptied first. Returns the length of the list.
 */
export function regDebugList(
  entries: DebugEntry[],
  group?: string,
  isInFront = false,
  clear = false,
): number {
  if (!group) return insert(DebugList, entries, isInFront);
  const { parent, child } = splitGroup(group);
  if (child) {
    const holder = findInTree(DebugList, parent);
    const childEntry: DebugEntry = { title: child, list: [...entries] };
    if (!holder) regDebugList([childEntry], parent, isInFront);
    else if (holder.list) holder.list.push(childEntry);
    else holder.list = [childEntry];
    return entries.length;
  }
  let entry = DebugList.findLast((other) => other.title === group);
  if (!entry) {
    entry = { title: group };
    insert(DebugList, [entry], isInFront);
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
