import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { component, getComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { instantiate, type NodeData, ref } from "#engine/prefab";
import { touches } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import "#scripts/client_core/main";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import "#scripts/global/lists/tab_container";
import { TabsPageView } from "#scripts/global/lists/tabs_page_view";
import { openEmptyScene } from "../client_core/test_scene";

let openedTabs: unknown[];

@component("test_page")
class TestPage extends TabsPageView {
  override openData(data: unknown) {
    openedTabs.push(data);
  }
}

const PAGE = getComponentName(TestPage);

/** Functions that complete the loading of a page, in order of the requests. */
let arrivals: (() => Node)[];
const tips = vi.fn();
let unlockedKeys: string[];
core.setModule("SystemLock", {
  isUnlock: (key: string) => unlockedKeys.includes(key),
  getDesc: (key: string) => `${key}?`,
});

const tab = (name: string): NodeData => ({
  name,
  width: 100,
  height: 60,
  components: [{ type: "Button" }],
  children: [
    { name: "lbl_title", components: [{ type: "Label" }] },
    { name: "lock", active: false },
  ],
});

function makeTabs(values: Record<string, unknown> = {}, children = ["a", "b", "c", "d"].map(tab)) {
  const root = instantiate({
    name: "screen",
    children: [
      {
        name: "tabs",
        components: [
          {
            type: "tab_container",
            values: {
              names_page_script: [":here", PAGE, PAGE],
              node_content: ref("^pages"),
              node_none: ref("^none"),
              color_normal: "#111111",
              color_selected: "#222222",
              ...values,
            },
          },
        ],
        children: children.map((child, index) => ({ ...child, x: index * 120 })),
      },
      { name: "pages", children: [{ name: "here", components: [{ type: PAGE }] }] },
      { name: "none", active: false },
    ],
  });
  openEmptyScene().window.addChild(root);
  const tabs = root.getChildByName("tabs")?.getComponent("tab_container") as TabContainer;
  const getShownPages = () =>
    [...(root.getChildByName("pages")?.children ?? []), root.getChildByName("none") as Node]
      .filter((node) => node.active)
      .map((node) => node.name);
  return { tabs, getShownPages, root };
}

beforeEach(() => {
  openedTabs = [];
  arrivals = [];
  unlockedKeys = [];
  tips.mockClear();
  vi.spyOn(UIUtils, "addView").mockImplementation((_key, parent, _params, callback) => {
    arrivals.push(() => {
      const page = instantiate({ name: `page${arrivals.length}`, components: [{ type: PAGE }] });
      parent.addChild(page);
      callback?.(page);
      return page;
    });
  });
  vi.spyOn(UIUtils, "showTip").mockImplementation(tips);
});

afterEach(() => vi.restoreAllMocks());

it("shows the page of the tapped tab, and passes data to it", () => {
  const { tabs, getShownPages } = makeTabs();
  const showed = vi.fn();
  tabs.setOpenTabCallback(showed);
  expect(tabs.getTabIdx()).toBe(0);
  expect(getShownPages()).toEqual(["here"]);
  touches.tap(tabs.getTab(3) as Node);
  expect(tabs.getTabIdx()).toBe(3);
  expect(getShownPages()).toEqual(["none"]);
  touches.tap(tabs.getTab(1) as Node);
  expect(getShownPages()).toEqual([]);
  const page = arrivals[0]();
  expect(getShownPages()).toEqual([page.name]);
  tabs.changeTab(0, "data");
  tabs.changeTab(0, "more");
  tabs.changeTab(0);
  expect(openedTabs).toEqual(["data", "more"]);
  expect(getShownPages()).toEqual(["here"]);
  tabs.changeTab(1);
  expect(arrivals.length).toBe(1);
  expect(getShownPages()).toEqual([page.name]);
  expect(showed.mock.calls.map(([index]) => index)).toEqual([1, 0, 1]);
  const tabStyles = [0, 1].map((index) => [
    tabs.getTab(index)?.getComponent(Button)?.interactable,
    tabs.getTab(index)?.getChildByName("lbl_title")?.getComponent<Label>("Label")?.color,
  ]);
  expect(tabStyles).toEqual([
    [true, "#111111"],
    [false, "#222222"],
  ]);
});

it("a page that loads too late stays hidden, duplicates are removed, and the latest data is used", () => {
  const { tabs, getShownPages } = makeTabs();
  const showed = vi.fn();
  const loaded = vi.fn();
  tabs.setOpenTabCallback(showed);
  tabs.setPageLoadedCallback(loaded);
  tabs.changeTab(1, "first");
  tabs.changeTab(0);
  tabs.changeTab(1);
  tabs.changeTab(1, "last");
  tabs.changeTab(2);
  const page = arrivals[0]();
  const again = arrivals[1]();
  expect(page.active).toBe(false);
  expect(again.isValid).toBe(false);
  expect(openedTabs).toEqual(["last"]);
  expect(getShownPages()).toEqual([]);
  expect(loaded.mock.calls).toEqual([[1, page]]);
  expect(showed.mock.calls).toEqual([[0, expect.anything()]]);
  tabs.changeTab(1);
  expect(getShownPages()).toEqual([page.name]);
});

it("a locked tab says how to unlock it, and opens once it is unlocked", () => {
  const { tabs } = makeTabs();
  const readState = () => {
    const [title, lock] = tabs.getTab(1)?.children ?? [];
    return [lock.active, title.getComponent<Label>("Label")?.color];
  };
  tabs.initLock({ 1: "Wings" });
  tabs.updateLockInfo();
  expect(readState()).toEqual([true, "#B6B6B6"]);
  touches.tap(tabs.getTab(1) as Node);
  expect(tabs.getTabIdx()).toBe(0);
  expect(tips.mock.calls).toEqual([["Wings?"]]);
  unlockedKeys = ["Wings"];
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(readState()).toEqual([false, "#FFFFFF"]);
  tabs.changeTab(1);
  expect(tabs.getTabIdx()).toBe(1);
});

it("returns to its default tab at every opening if configured", () => {
  const { tabs, root } = makeTabs({ reset_on_enable: true, idx_default_tab: 3 });
  tabs.changeTab(0);
  root.active = false;
  root.active = true;
  expect(tabs.getTabIdx()).toBe(3);
});

it("tabs that are toggles are checked according to the selected tab", () => {
  const toggles = ["a", "b"].map((name) => ({ ...tab(name), components: [{ type: "Toggle" as const }] }));
  const { tabs } = makeTabs({}, toggles);
  const getCheckedStates = () =>
    [0, 1].map((index) => tabs.getTab(index)?.getComponent<Toggle>("Toggle")?.isChecked);
  expect(getCheckedStates()).toEqual([true, false]);
  tabs.initLock({ 1: "Wings" });
  touches.tap(tabs.getTab(1) as Node);
  expect(getCheckedStates()).toEqual([true, false]);
  unlockedKeys = ["Wings"];
  tabs.changeTab(1);
  expect(getCheckedStates()).toEqual([false, true]);
});
