import type { SpriteFrame } from "#engine/sprite_frame";
import { covertJson } from "#scripts/client_core/modules/table_json";
import { TSUtils } from "#scripts/client_core/modules/ts_utils";
import { UIUtils, UIUtilsAbility } from "#scripts/client_core/screens/ui_utils";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { FrameRectAbility } from "#scripts/global/widgets/frame_rect";
import { GrayLookAbility } from "#scripts/global/widgets/gray_look";
import { NodeToolsAbility } from "#scripts/global/widgets/node_tools";
import { RemoteImagesAbility } from "#scripts/global/widgets/remote_images";
import { GameWindowsAbility } from "#scripts/global/windows/game_windows";
import { DailyCheckAbility } from "./daily_check";
import { NameTextsAbility } from "./name_texts";

class ListsAndTimesAbility {
  /** Splits a list into rows for a table view. Empty entries are left out. */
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

  /**
   * Whether less than this number of minutes has passed since `begin`, a date string in the server's time
   * zone.
   */
  isOpenTimeByBeginRunTime(begin: string, minutes: number) {
    const secondsPassed = ServerTime.getServerTime() - ServerTime.getTimeStampByDate(begin);
    return secondsPassed >= 0 && secondsPassed < minutes * 60;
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
    GrayLookAbility,
    ListsAndTimesAbility,
    NameTextsAbility,
    NodeToolsAbility,
    Omit<RemoteImagesAbility, keyof State> {}

declare module "#scripts/client_core/screens/ui_utils" {
  interface UIUtilsAbility extends GameHelpers {}
}

TSUtils.applyMixins(UIUtilsAbility, [
  DailyCheckAbility,
  FrameRectAbility,
  GameWindowsAbility,
  GrayLookAbility,
  ListsAndTimesAbility,
  NameTextsAbility,
  NodeToolsAbility,
  RemoteImagesAbility,
]);

/** Helpers of the framework and the game. The same object as `core.UIUtils`. */
export const GF = Object.assign(UIUtils, state);
