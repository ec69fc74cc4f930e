import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/facts/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import GameDataPvpArena from "./gamedata_pvp_arena";

/** The player's fights in the arena, and those that call for revenge. */
@component("arena_pvp_record_window")
export class ArenaPvpRecordWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/arena/arena_pvp_record_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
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

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }

  private refresh() {
    const fights = GameDataPvpArena.instance.getRecordList();
    this.none.active = fights.length === 0;
    this.list.createCellListByData(fights, true);
  }
}
