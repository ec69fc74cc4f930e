import type { SpriteFrame } from "#engine/sprite_frame";
import { ServerTime } from "#scripts/client_core/server_time";
import { covertJson } from "#scripts/client_core/table_json";
import { TSUtils } from "#scripts/client_core/ts_utils";
import { UIUtils, UIUtilsAbility } from "#scripts/client_core/ui_utils";
import { DailyCheckAbility } from "./daily_check";
import { FrameRectAbility } from "./frame_rect";
import { GameWindowsAbility } from "./game_windows";
import { GreyLookAbility } from "./grey_look";
import { NameTextsAbility } from "./name_texts";
import { NodeToolsAbility } from "./node_tools";
import { RemoteImagesAbility } from "./remote_images";

class ListsAndTimesAbility {
  /** Cuts a list into rows for a table view; empty entries are left out. */
  getTableViewList<Entry>(list: readonly Entry[], perRow = 4, visit?: (entry: Entry) => void): Entry[][] {
    const rows: Entry[][] = [];
    for (const entry of list) {
      if (entry === undefined || entry === null) continue;
      visit?.(entry);
      const row = rows.at(-1);
      if (row && row.length < perRow) row.push(entry);
      else rows.push([entry]);
    }
    return rows;
  }

  /** Whether so many minutes from a date text on are not over yet, by the server's clock. */
  isOpenTimeByBeginRunTime(begin: string, minutes: number) {
    const passed = ServerTime.getServerTime() - ServerTime.getTimeStampByDate(begin);
    return passed >= 0 && passed < minutes * 60;
  }
}

const state = {
  id: "GlobalFunc",
  _TAG: "GlobalFunc",
  cacheSpriteFrames: new Map<string, SpriteFrame>(),
  covertJson,
};

type State = typeof state;

interface GameHelpers
  extends State,
    DailyCheckAbility,
    FrameRectAbility,
    GameWindowsAbility,
    GreyLookAbility,
    ListsAndTimesAbility,
    NameTextsAbility,
    NodeToolsAbility,
    Omit<RemoteImagesAbility, keyof State> {}

declare module "#scripts/client_core/ui_utils" {
  interface UIUtilsAbility extends GameHelpers {}
}

TSUtils.applyMixins(UIUtilsAbility, [
  DailyCheckAbility,
  FrameRectAbility,
  GameWindowsAbility,
  GreyLookAbility,
  ListsAndTimesAbility,
  NameTextsAbility,
  NodeToolsAbility,
  RemoteImagesAbility,
]);

/** The helpers of the framework with those of the game: the same object as `core.UIUtils`. */
export const GF = Object.assign(UIUtils, state);
