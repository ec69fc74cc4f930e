import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataGVG } from "./gamedata_gvg";
import { GvgMainView } from "./hud/gvg_main_view";
import "./hud/main";
import "./map/gvg_cloud_shadows";
import type { GvgMapComp } from "./map/gvg_map_comp";
import "./map/gvg_map_comp";
import "./map/gvg_self_mark";

/** The guild war's map, with the player's controls. */
@component("gvg_window")
export class GvgWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/gvg_window";

  override displayType = DisplayType.FullCover;

  @ncg({ path: "gvg_main_view", comp: GvgMainView, type: GvgMainView }) mainView: GvgMainView;
  @ncg("gvg_main_view.LEFT_0.minimap") miniMap: Node;
  @ncg({ path: "map_view", type: "gvg_map_comp" }) map: GvgMapComp;

  override onLoad() {
    super.onLoad();
    this.map.cover = this.miniMap;
  }

  override onShow() {
    // Close the window if the battle server hasn't let the player in yet, because there is no map.
    if (!GameDataGVG.getGvgMainData()) return this.close();
    GameDataGVG.enterGvgCount++;
    // Hide the badge, because the player has opened the map.
    Notifier.trigger(GameEventType.GUILD_GVG_REDPOINT);
  }

  override onClose() {
    GameDataGVG.visit.leave();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    /** "fight" for a player who returns from watching a fight. */
    gvg_window: "fight" | undefined;
  }
}
