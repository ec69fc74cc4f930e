import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/facts/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { ArenaPodium } from "./arena_podium";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** The best of the highest league. */
@component("arena_pvp_king_window")
export class ArenaPvpKingWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/arena/arena_pvp_king_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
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

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }

  private refresh() {
    const kings = arena.KingRankList;
    this.none.active = kings.length === 0;
    this.podium.show(kings);
    this.list.createCellListByData(kings, true);
  }
}
