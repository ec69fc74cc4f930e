import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { instantiate, type NodeData, Prefab } from "#engine/prefab";
import { touches } from "#engine/touch";
import { scrollArea } from "#kit/windows";
import { providers } from "#scripts/global/definitions/providers";
import "#scripts/client_core/main";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import "#scripts/global/lists/common_table_view";
import { FadeType, TableViewAnimLib } from "#scripts/global/lists/table_view_anim_lib";
import { openEmptyScene } from "../client_core/test_scene";

/** Data that the cells have received, in order. */
let bound: [index: number, entry: unknown][];

@component("row_cell")
class RowCell extends CommonTableCell {
  entry: unknown;

  override updateView(index: number, entry: unknown) {
    bound.push([index, entry]);
    this.entry = entry;
    if (entry === "broken") throw new Error("broken");
  }
}

@component("other_cell")
class OtherCell extends RowCell {}

const createCellPrefab = (name: string) => new Prefab({ name, width: 100, height: 100 });
const createRows = (count: number, prefix = "") => Array.from({ length: count }, (_, i) => `${prefix}${i}`);

const VIEW_SIZE = 1000;
const CELL_STEP = 110;

function makeTable(values: Record<string, unknown> = {}) {
  const area = scrollArea("list", {
    width: VIEW_SIZE,
    height: VIEW_SIZE,
    horizontal: values.horizontal === true,
  });
  const part = area.components?.[0];
  const components = [
    {
      type: "common_table_view" as const,
      values: { ...part?.values, cellItemPrefab: createCellPrefab("row_cell"), ...values },
    },
  ];
  const node = instantiate({ ...(area as NodeData), components });
  openEmptyScene().window.addChild(node);
  return node.getComponent("common_table_view") as CommonTableView;
}

function runFrames(count: number, seconds = 1 / 60) {
  for (let i = 0; i < count; i++) game.step(seconds);
}

/** Runs enough frames to fill the view. */
const runBuild = () => runFrames(6);

const getActiveCells = (table: CommonTableView) => table.cellItemList.filter((node) => node.active);
const getIndexes = (table: CommonTableView) => table.cellItemList.map((node) => node.cellID);
const getEntry = (node: Node) => node.getComponent(RowCell)?.entry;

/** Expects a cell for every entry in the visible area, at its position and with its data. */
function expectNoGap(table: CommonTableView) {
  const { x, y } = table.getScrollOffset();
  const offset = table.vertical ? y : x;
  const found = new Map(getActiveCells(table).map((node) => [node.cellID, node]));
  const count = table.getCellDatalist()?.length ?? 0;
  const first = Math.max(0, Math.floor((offset - table.PaddingUp) / CELL_STEP));
  for (let index = first; index < count; index++) {
    const start = table.PaddingUp + 10 + index * CELL_STEP;
    if (start >= offset + VIEW_SIZE) break;
    const node = found.get(index) as Node;
    expect(node, `entry ${index} at ${offset}`).toBeDefined();
    expect(table.vertical ? -node.y : node.x).toBeCloseTo(start + 50);
    expect(getEntry(node)).toBe(table.getCellDatalist()?.[index]);
  }
}

beforeEach(() => {
  bound = [];
});

afterEach(() => vi.restoreAllMocks());

describe("building", () => {
  it("creates cells for the view and two more, a few per frame, and is locked until then", () => {
    const table = makeTable({ PaddingUp: 20, PaddingDown: 30 });
    table.createCellListByData(createRows(100));
    expect(table.content?.height).toBe(100 * CELL_STEP + 50);
    table.setTouchEnable(true);
    const made: number[] = [];
    for (let i = 0; i < 5; i++) {
      expect(table.locked).toEqual(made.at(-1) !== 12);
      expect(table.isItemInitCompleted()).toEqual(made.at(-1) === 12);
      runFrames(1);
      made.push(table.cellItemList.length);
    }
    expect(made).toEqual([0, 5, 10, 12, 12]);
    expect(bound).toEqual(createRows(12).map((entry, index) => [index, entry]));
    expectNoGap(table);
  });

  it("reuses its cells, and hides those that a shorter list doesn't need", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100));
    runBuild();
    const [first] = table.cellItemList;
    table.createCellListByData(createRows(3, "b"));
    runBuild();
    expect(table.cellItemList[0]).toBe(first);
    expect(table.content?.children.filter((node) => node.active).map(getEntry)).toEqual(["b0", "b1", "b2"]);
    table.createCellListByData(createRows(30, "c"));
    runBuild();
    expect(table.content?.children).toHaveLength(12);
    expectNoGap(table);
  });

  it("also completes for an empty list, and unlocks it", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100));
    runBuild();
    table.scrollToIndexItem(50);
    table.createCellListByData([]);
    table.scrollToIndexItem(20);
    runBuild();
    expect(table.isItemInitCompleted()).toBe(true);
    expect(table.locked).toBe(false);
    expect(getActiveCells(table)).toEqual([]);
    expect(table.getMaxScrollOffset().y).toBe(0);
  });

  it("stops if the list is rebuilt, cleared or destroyed", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100, "old"));
    runFrames(2);
    table.createCellListByData(createRows(4, "new"));
    runBuild();
    expect(getActiveCells(table).map(getEntry)).toEqual(["new0", "new1", "new2", "new3"]);
    table.createCellListByData(createRows(100));
    runFrames(2);
    table.clearCellList();
    bound = [];
    runBuild();
    expect(bound).toEqual([]);
    expect(table.content?.children).toEqual([]);
    table.createCellListByData(createRows(100));
    table.clearCellList();
    expect(pendingLoads.isComplete(table.node), "a cleared list does not count as loading").toBe(true);
    table.createCellListByData(createRows(100));
    runFrames(2);
    bound = [];
    table.node.destroy();
    runBuild();
    expect(bound).toEqual([]);
  });

  it("ends at the offset that was requested last in the meantime", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100));
    table.scrollToPosition({ x: 0, y: 300 });
    table.scrollToIndexItem(40, 5);
    runBuild();
    expect(table.getScrollOffset().y).toBe(40 * CELL_STEP + 5);
    expectNoGap(table);
    table.createCellListByData(createRows(100));
    table.scrollToIndexItem(40);
    table.scrollToPosition({ x: 0, y: 300 });
    runBuild();
    expect(table.getScrollOffset().y).toBe(300);
  });

  it("shows the requested entry of a new list, however far the old one was scrolled", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100));
    runBuild();
    table.scrollToIndexItem(80);
    table.createCellListByData(createRows(100, "b"));
    table.scrollToIndexItem(40);
    runBuild();
    expect(table.getScrollOffset().y).toBe(40 * CELL_STEP);
    expectNoGap(table);
  });

  it("keeps the scroll offset on request, with cells for the visible entries", () => {
    const table = makeTable();
    table.createCellListByData(createRows(1000));
    runBuild();
    table.scrollToPosition({ x: 0, y: 5555 });
    bound = [];
    table.createCellListByData(createRows(1000, "b"), true);
    runBuild();
    expect(table.getScrollOffset().y).toBe(5555);
    expect(bound).toHaveLength(12);
    expectNoGap(table);
    table.createCellListByData(createRows(20), true);
    runBuild();
    expect(table.getScrollOffset().y).toBe(20 * CELL_STEP - VIEW_SIZE);
    expectNoGap(table);
  });

  it("waits while the player presses a row, but not while they scroll", () => {
    const table = makeTable();
    const getShownEntries = () => getActiveCells(table).map(getEntry);
    table.createCellListByData(createRows(100));
    runBuild();
    touches.start(1, 0, 0);
    table.createCellListByData(createRows(100, "b"), true);
    runBuild();
    expect(getShownEntries()).toEqual(createRows(12));
    touches.move(1, 0, 108);
    runBuild();
    expect(getShownEntries()).toEqual(createRows(12, "b"));
    table.createCellListByData(createRows(100, "c"), true);
    runBuild();
    touches.move(1, 0, 208);
    expect(table.getScrollOffset().y).toBe(200);
    expect(getShownEntries()[0]).toBe("c0");
    touches.end(1, 0, 208);
  });

  it.each([false, true])(
    "creates new cells for another component (keeps its offset: %s)",
    (keepsScrollPosition) => {
      const table = makeTable();
      table.createCellListByData(createRows(20));
      runBuild();
      table.scrollToIndexItem(15);
      const [before] = table.cellItemList;
      table.setCellItemPrefab(createCellPrefab("other_cell"));
      table.createCellListByData(createRows(3), keepsScrollPosition);
      runBuild();
      expect(before.isValid).toBe(false);
      expect(table.getVisibleCellList().map((visibleCell) => visibleCell instanceof OtherCell)).toEqual([
        true,
        true,
        true,
      ]);
    },
  );

  it("continues after a cell that fails", () => {
    vi.spyOn(console, "error").mockReturnValue();
    const table = makeTable();
    table.createCellListByData(["a", "b", "broken"]);
    runBuild();
    expect(table.isItemInitCompleted()).toBe(true);
    expect(getActiveCells(table).length).toBe(3);
  });

  it("creates more cells when the view gets longer", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100));
    runBuild();
    table.node.height = 1500;
    runBuild();
    expect(table.cellItemList).toHaveLength(16);
    // A little more space is filled with cells that were scrolled out of view.
    table.scrollToIndexItem(60);
    table.scrollToPosition({ x: 0, y: 3340 });
    table.node.height = 1540;
    expect(table.cellItemList.length).toBe(16);
    expect(Math.max(...(getIndexes(table) as number[]))).toBe(45);
  });
});

describe("scrolling", () => {
  it.each([{ vertical: true }, { vertical: false, horizontal: true }])(
    "reuses all cells for the next entries, and back (vertical: $vertical)",
    (values) => {
      const table = makeTable(values);
      table.createCellListByData(createRows(100));
      runBuild();
      table.scrollToIndexItem(12);
      expect(getIndexes(table)).toEqual(createRows(12).map((_, i) => i + 12));
      expectNoGap(table);
      table.scrollToIndexItem(0);
      expect(getIndexes(table)).toEqual(createRows(12).map((_, i) => i));
      table.scrollToPosition(table.getMaxScrollOffset());
      expectNoGap(table);
    },
  );

  it("needs cells for the view and two more for 10,000 entries, however fast they are scrolled", () => {
    const table = makeTable();
    table.createCellListByData(createRows(10_000));
    runBuild();
    const { length } = table.content?.children ?? [];
    const fling = (direction: number) => {
      touches.start(1, 0, 0);
      for (let step = 1; step <= 4; step++) {
        touches.move(1, 0, direction * step);
        game.step(1 / 30);
      }
      touches.end(1, 0, direction * 4);
    };
    for (const distance of [300, 300, 300, -200, 300, -300]) {
      fling(distance);
      const before = table.getScrollOffset().y;
      for (let i = 0; i < 40; i++) {
        game.step(1 / 30);
        expectNoGap(table);
      }
      expect((table.getScrollOffset().y - before) * distance).toBeGreaterThan(0);
    }
    expect(table.getScrollOffset().y).toBeGreaterThan(3000);
    expect(length).toBe(12);
    expect(table.content?.children.length).toBe(12);
  });

  it("refreshes each cell with the entry that it shows", () => {
    const table = makeTable();
    const data = createRows(100);
    table.createCellListByData(data);
    runBuild();
    table.scrollToIndexItem(30);
    for (const refresh of [() => table.refreshCellList(), () => table.refreshCells()]) {
      data[33] += "!";
      refresh();
      expectNoGap(table);
    }
    data.length = 35;
    table.refreshCellList();
    expect(getActiveCells(table).map((node) => node.cellID)).toEqual(
      expect.arrayContaining([30, 31, 32, 33, 34]),
    );
    expect(getActiveCells(table).every((node) => (node.cellID ?? 0) < 35)).toBe(true);
  });

  it("stays locked when the list is shown again, unless the setting disables that", () => {
    const table = makeTable();
    table.createCellListByData(createRows(100));
    runBuild();
    const isLockedAfterShow = (fix: boolean) => {
      SystemInfo.tableViewTouchFix = fix;
      table.setTouchEnable(false);
      table.node.active = false;
      table.node.active = true;
      return table.locked;
    };
    expect(isLockedAfterShow(true)).toBe(true);
    expect(isLockedAfterShow(false)).toBe(false);
    SystemInfo.tableViewTouchFix = true;
  });
});

describe("entrance animations", () => {
  const { $config } = TableViewAnimLib;
  let progress = 0;

  beforeAll(() => void Notifier.trigger(FrameEvent.SYS_BOOT_SUCCESS));

  beforeEach(() => {
    progress = 220101015;
    TableViewAnimLib.$active = true;
    TableViewAnimLib.$config = $config;
    providers.getRecord = () => ({ CurProgress: progress, MaxProgress: progress });
  });

  afterEach(() => {
    TableViewAnimLib.$active = false;
  });

  it("move cells in from alternating sides, only the first time, and lock the list until then", () => {
    const table = makeTable({ fadeType: FadeType.cross });
    table.ownerClassName = "any_window";
    table.createCellListByData(createRows(4));
    runFrames(2);
    expect(table.cellItemList.map((node) => Math.sign(node.x))).toEqual([1, -1, 1, -1]);
    // The cells start 0.1 s apart, and each one moves for 0.15 s.
    runFrames(4, 0.1);
    expect(table.locked).toBe(true);
    runFrames(2, 0.1);
    expect(table.locked).toBe(false);
    expect(table.cellItemList.map((node) => node.x)).toEqual([0, 0, 0, 0]);
    table.createCellListByData(createRows(4));
    runBuild();
    expect(table.cellItemList.map((node) => node.x)).toEqual([0, 0, 0, 0]);
  });

  it.each<[owner: string | undefined, wanted: string, config: object, chosen: string]>([
    ["partner_view", "none", {}, "tableViewBottom"],
    ["mail_window", "none", {}, "none"],
    ["mail_window", "tableViewScale", {}, "tableViewScale"],
    ["mail_window", "none", { default: "tableViewTop" }, "tableViewTop"],
    ["mail_window", "none", { mail_window: "tableViewLeft" }, "tableViewLeft"],
    ["partner_view", "none", { force: "tableViewScale" }, "tableViewScale"],
    [undefined, "none", { force: "tableViewScale" }, "none"],
  ])("a list in %s that requests %s, with the settings %o, uses %s", (owner, wanted, changes, chosen) => {
    TableViewAnimLib.$config = { ...$config, ...changes };
    expect(TableViewAnimLib.getActionId(owner, wanted)).toBe(chosen);
  });

  it("are disabled for new players, and stay so until the settings enable them again", () => {
    progress = 220101014;
    expect(TableViewAnimLib.getActionId("partner_view", "none")).toBe("none");
    progress = 220101015;
    expect(TableViewAnimLib.isOpen()).toBe(false);
    TableViewAnimLib.$active = true;
    expect(TableViewAnimLib.isOpen()).toBe(true);
  });
});
