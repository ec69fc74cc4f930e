import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import GameDataPvpArena from "./gamedata_pvp_arena";

/** The player's past fights in the arena. Each lost one can be avenged once. */
@component("arena_pvp_record_window")
export class ArenaPvpRecordWindow extends PopUp {
  static readonly resPath = "prefab/hall/arena/arena_pvp_record_window";

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") none: Node;

  override onLoad() {
    super.onLoad();
    const { PLAYER_ARENA_PVP_INFO, ARENA_PVP_INFO } = GameEventType;
    for (const event of [PLAYER_ARENA_PVP_INFO, ARENA_PVP_INFO]) Notifier.listen(event, this.refresh, this);
  }

  override onShow() {
    this.refresh();
  }

  private refresh() {
    const fights = GameDataPvpArena.instance.getRecordList();
    this.none.active = fights.length === 0;
    this.list.createCellListByData(fights, true);
  }
}
