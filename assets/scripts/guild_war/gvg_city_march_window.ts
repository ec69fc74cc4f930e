import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GVGState } from "#scripts/entity/server_constants";
import type { GvgStateChange } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { type CityMarch, GVGCityMarchType, gvg_city_data } from "./gvg_city_data";
import { gvg_player_data } from "./gvg_player_data";

/** Seconds until changes are shown, so that several are drawn together. */
const REDRAW_DELAY_SECONDS = 0.1;
const TOGGLES_PATH = "bg.TOP.togglebg.toggleContainer";

interface MarchListParam {
  cityId: number;
  type: GVGCityMarchType;
}

/** Lists of a city's attackers, defenders and fights. */
@component("gvg_city_march_window")
export class GvgCityMarchWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/gvg_city_march_window";
  static override readonly values = ["marchCell", "fightCell"];

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ path: "bg.title", type: "Label" }) title: Label;
  @ncg({ path: "bg.txt", type: "Label" }) text: Label;
  @ncg({ list: `${TOGGLES_PATH}.toggle[0-2]`, type: "Toggle" }) toggles: Toggle[];
  @ncg({ path: "bg.bg.content.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("bg.bg.content.nobody") nobody: Node;
  declare marchCell: Prefab;
  declare fightCell: Prefab;
  private city: gvg_city_data | undefined = undefined;
  private shownType = GVGCityMarchType.Attack;
  private marches: CityMarch[][] | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.text.text = "i18n_9969";
    Notifier.listen(GameEventType.GVG_PLAYER_STATE_CHANGE, this.onStateChange, this);
  }

  override onShow({ cityId, type }: MarchListParam) {
    this.city = gvg_city_data.getCity(cityId);
    if (!this.city) return Log.e(this._TAG, "no such city:", cityId);
    this.title.text = this.city.CityName;
    this.marches = undefined;
    this.toggles[type].setQuietly(true);
    this.showTab(type);
  }

  @ccg(
    [GVGCityMarchType.Attack, GVGCityMarchType.Defend, GVGCityMarchType.Fighting].map((type) => ({
      node: `${TOGGLES_PATH}.toggle${type}`,
      customEventData: type,
    })),
  )
  onClickToggle(_event: unknown, type: GVGCityMarchType) {
    if (type !== this.shownType) this.showTab(type);
  }

  @ccg("bg.close")
  onClickClose() {
    this.close();
  }

  private showTab(type: GVGCityMarchType, keepsScrollPosition = false) {
    this.shownType = type;
    this.marches ??= this.city?.getCityMarchs() ?? [];
    this.list.setCellItemPrefab(type === GVGCityMarchType.Fighting ? this.fightCell : this.marchCell);
    const marches = this.marches[type] ?? [];
    this.list.createCellListByData(marches, keepsScrollPosition);
    this.nobody.active = marches.length === 0;
  }

  private onStateChange({ pId, oldState, newState }: GvgStateChange) {
    // Ignore an arriving army, because it is already in the list.
    if (oldState === GVGState.March && newState === GVGState.STAY) return;
    const isListed = this.marches?.some((list) => list.some(({ pIds }) => pIds.includes(pId)));
    // Ignore armies elsewhere. A marching army is already listed in its target city.
    if (!isListed && gvg_player_data.getPlayer(pId).getCurStayCity() !== this.city) return;
    if (!scheduler.isScheduled(this, this.refresh)) this.scheduleOnce(this.refresh, REDRAW_DELAY_SECONDS);
  }

  private refresh() {
    this.marches = undefined;
    this.showTab(this.shownType, true);
  }
}
