import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ArenaPodium } from "./arena_podium";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** The best players of the highest league. */
@component("arena_pvp_king_window")
export class ArenaPvpKingWindow extends PopUp {
  static readonly resPath = "prefab/hall/arena/arena_pvp_king_window";

  @ncg({ path: "window.stage.podium", comp: ArenaPodium, type: ArenaPodium }) podium: ArenaPodium;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") none: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ARENA_PVP_INFO, this.refresh, this);
  }

  override onShow() {
    this.refresh();
    void arena.c2sGetArenaKingRankInfo();
  }

  private refresh() {
    const kings = arena.KingRankList;
    this.none.active = kings.length === 0;
    this.podium.show(kings);
    this.list.createCellListByData(kings, true);
  }
}
