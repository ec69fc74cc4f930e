import type { NodeData } from "#engine/prefab";
import { label, node, part } from "#kit/build";
import { row } from "#kit/panels";
import { switchPair } from "#kit/toggles";
import { popUp, scrollArea } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 1000;
const LIST_SIZE = { width: WIDTH - 64, height: HEIGHT - 100 };
const TITLE_HEIGHT = 40;
const LINE_HEIGHT = 80;

/** Notifications of one feature. Each line has the name of its button and its text. */
function section(name: string, title: string, lines: [button: string, text: string][]): NodeData {
  const size = { width: LIST_SIZE.width, height: TITLE_HEIGHT + lines.length * LINE_HEIGHT };
  return node(name, size, [
    label("title:lab", title, "strong", { left: 8, top: 0, width: 400, height: TITLE_HEIGHT }),
    ...lines.flatMap(([button, text], index) => {
      const top = TITLE_HEIGHT + index * LINE_HEIGHT;
      return [
        row("line", { top, width: LIST_SIZE.width, height: LINE_HEIGHT - 6 }),
        label("text:lab", text, "text", { left: 24, top: top + 6, width: 410, height: 60 }),
        ...switchPair(button, `${button}Off`, { right: 16, top: top + 6 }),
      ];
    }),
  ]);
}

const column = (spacing: number) => part("Layout", { type: "column", spacing, alignY: "top", fits: true });

const sections = node("Layout", { width: LIST_SIZE.width, components: [column(20)] }, [
  section("settle_down", "i18n_584", [["btn_settle", "i18n_585"]]),
  section("mining", "i18n_154", [
    ["btn_mining", "i18n_586"],
    ["btn_research", "i18n_587"],
  ]),
  section("arena", "i18n_588", [["btn_arena", "i18n_589"]]),
  section("camp", "i18n_150", [
    ["btn_meat1", "i18n_12304"],
    ["btn_meat2", "i18n_12305"],
    ["btn_team", "i18n_12306"],
  ]),
  section("farm", "i18n_13943", [
    ["btn_farm1", "i18n_13944"],
    ["btn_farm2", "i18n_13945"],
  ]),
  section("guild", "i18n_141", [["btn_guild", "i18n_12307"]]),
]);

// The list of sections. Its length depends on which ones the platform supports.
const list = scrollArea("ScrollView", { top: 64, ...LIST_SIZE, layout: column(0) }, [sections]);

export default () =>
  popUp(
    "subscribe_window",
    "i18n_583",
    { width: WIDTH, height: HEIGHT, ribbon: "orange", panelName: "windowNode", closeName: "btn_close" },
    [list],
  );
