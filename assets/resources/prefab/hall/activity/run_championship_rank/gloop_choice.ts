/*
 * Builds the page on which the player picks gloops: a podium with the selection at the top, and a
 * sheet with the list and the save button below. Callers choose the colors, scenery and hint, and
 * can pass `extraNodes`, which go between the hint and the podium and so are drawn behind the
 * podium. The podium ends at 426 (206 + 220), just above the sheet at 440.
 */
import type { NodeData } from "#engine/prefab";
import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { bottomSheet, plate } from "#kit/panels";
import { fightScenery } from "#kit/scenery";
import { textStyles } from "#kit/text";
import { page } from "#kit/windows";
import selectHeroesCell from "../../lineup/select_heroes_cell";
import selectHeroesTopCell from "../../lineup/select_heroes_top_cell";
import { gloopList } from "../../personal/role/personal_role_cell";

/** Upper edge of the panel with the gloops to choose from. */
const SHEET_TOP = 440;

/**
 * The ribbon and the scenery have no defaults. Without a hint, the plate still appears, with an
 * empty label.
 */
interface GloopChoiceOptions {
  ribbon: "green" | "orange";
  scenery: "valley" | "grass";
  /** Instructions, if they are always the same. */
  hint?: string;
}

/** The player's gloops, and the selected one, which stands on a podium. */
export const gloopChoice = (
  name: string,
  title: string,
  { ribbon, scenery, hint = "" }: GloopChoiceOptions,
  extraNodes: readonly NodeData[] = [],
) =>
  page(name, title, { ribbon }, [
    fightScenery({ top: 0, pinned: true }, scenery),
    plate("hint", { top: 122, pinned: true, width: 620, height: 48 }, [
      label("text:lab", hint, textStyles.brightSmall, { width: 590, height: 32 }),
    ]),
    ...extraNodes,
    node("podium", { top: 206, pinned: true, width: 720, height: 220 }, [
      { ...selectHeroesTopCell(), name: "place", scaleX: 1.15, scaleY: 1.15 },
    ]),
    bottomSheet("sheet", { left: 0, right: 0, top: SHEET_TOP }, [
      gloopList("list", selectHeroesCell(), { top: 26, bottom: 126 }),
      button("save:but", "green", "i18n_8", { width: 328, height: 92, bottom: 20, pinned: true }),
    ]),
  ]);
