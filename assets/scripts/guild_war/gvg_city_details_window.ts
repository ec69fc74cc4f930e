import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GVGState } from "#scripts/entity/server_constants";
import { ConfigLoad } from "#scripts/game_data/config_load";
import {
  GVGParamEnum,
  GVGTimeNodeType,
  getCityType,
  getMarchDuration,
} from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "./gamedata_gvg";
import { type GVGCityMarchType, gvg_city_data } from "./gvg_city_data";
import { GvgCityDetailsMarchItem } from "./gvg_city_details_march_item";
import { gvg_player_data } from "./gvg_player_data";
import { getWarNumber } from "./gvg_settings";
import { getBannerPath, getCitySide, getShownGuildId } from "./map/war_sides";
import { showGuildName } from "./war_appearance";

/** Seconds until changes in the city are shown, so that several are drawn together. */
const REDRAW_DELAY_SECONDS = 0.3;

/** Maximum height of a building. Higher ones, like the castle in the middle, are scaled down. */
const MAX_BUILDING_HEIGHT = 193;

/** X position of the text that says how long the march takes, beside the march button. */
const TEXT_X_BESIDE_BUTTON = -150;

interface CityParam {
  cityId: number;
}

/** Details of a city, with buttons to march there or attack it. */
@component("gvg_city_details_window")
export class GvgCityDetailsWindow extends PopUp {
  static readonly resPath = "gvg/prefab/gvg_city_details_window";

  override clickHide = true;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.city.building:spr") building: Sprite;
  @ncg("window.city.banner:spr") banner: Sprite;
  @ncg("window.city.owner:lab") owner: Label;
  @ncg("window.city.income:lab") income: Label;
  @ncg({ path: "window.city.hp", type: "ProgressBar" }) hp: ProgressBar;
  @ncg("window.city.hp.text:lab") hpText: Label;
  @ncg({ list: "window.march[0-2]", type: GvgCityDetailsMarchItem }) sections: GvgCityDetailsMarchItem[];
  @ncg("window.btn_march") marchButton: Node;
  @ncg("window.btn_attack") attackButton: Node;
  @ncg("window.state:lab") state: Label;
  @ncg("window.auto") auto: Node;
  @ncg("window.auto.tick:tog") autoTick: Toggle;
  private cityId = 0;

  override onLoad() {
    super.onLoad();
    const { GVG_PLAYER_STATE_CHANGE, GVG_CITY_HP_UPDATE, GVG_CITY_GUILD_CHANGE } = GameEventType;
    for (const event of [GVG_PLAYER_STATE_CHANGE, GVG_CITY_HP_UPDATE, GVG_CITY_GUILD_CHANGE])
      Notifier.listen(event, this.onChange, this);
  }

  override onShow({ cityId }: CityParam) {
    this.cityId = cityId;
    const { BuildingImage = "" } = ConfigLoad.GVGMapRelationConfigData.getOne(cityId) ?? {};
    this.building.frame = `gvg/images/map/${BuildingImage}`;
    this.building.node.scale = Math.min(1, MAX_BUILDING_HEIGHT / this.building.node.height);
    this.title.text = this.city?.CityName ?? "";
    this.autoTick.setQuietly(gvg_player_data.getSelfPlayer().getAutoFightCity());
    for (const [type, section] of this.sections.entries())
      section.initView({
        type,
        onMarchClick: (listType) => openWindow("gvg_city_march_window", { cityId, type: listType }),
        onGetMarchByIdx: (listType: GVGCityMarchType) => this.city?.getCityMarchs()[listType] ?? [],
      });
    this.showCity();
  }

  @ccg("window.btn_march")
  onClickMarch() {
    const { cityId } = this;
    void runExclusively("gvg march", () => GameDataGVG.c2sGVGMarch(cityId));
    this.close();
  }

  @ccg("window.btn_attack")
  onClickAttack() {
    const { city, cityId } = this;
    if (city?.isHome && GameDataGVG.GvgTimeNodeType === GVGTimeNodeType.Safe)
      return GF.showTip("i18n_31610027");
    if (city?.isHaveDefendPlayer()) return GF.showTip(`i18n_31610026(${city.CityName})`);
    void runExclusively("gvg attack", () => GameDataGVG.c2sGVGFightCity(cityId));
    this.close();
  }

  @ccg("window.auto.tick:tog")
  onClickAuto() {
    gvg_player_data.getSelfPlayer().setAutoFightCity(this.autoTick.isChecked);
  }

  private onChange() {
    if (!scheduler.isScheduled(this, this.refresh)) this.scheduleOnce(this.refresh, REDRAW_DELAY_SECONDS);
  }

  private get city() {
    return gvg_city_data.getCity(this.cityId);
  }

  private refresh() {
    this.showCity();
    for (const section of this.sections) section.refresh();
  }

  private showCity() {
    const { city } = this;
    if (!city) return;
    const shownGuildId = getShownGuildId(city);
    const guild = GameDataGVG.getGuildData(shownGuildId);
    this.banner.frame = getBannerPath(shownGuildId);
    if (guild) showGuildName(this.owner, guild.GuildName);
    else this.owner.text = "i18n_31610031";
    this.income.text = `i18n_31610030(${getCityType(ConfigLoad, this.cityId)?.CityScore ?? 0})`;
    this.hp.progress = city.HP / (city.CityMaxHp || 1);
    this.hpText.text = `${city.HP}/${city.CityMaxHp}`;
    this.showActions(city);
  }

  /** Shows what the player can do in this city. */
  private showActions(city: gvg_city_data) {
    const isHere = city.isPlayerInCity();
    const { State } = gvg_player_data.getSelfPlayer();
    const isReady = State === GVGState.STAY;
    // Keep the auto-attack switch during an attack, so that the player can turn it off at any time.
    this.auto.active = isHere && (isReady || State === GVGState.PVC) && getCitySide(city) !== "own";
    this.attackButton.active = this.auto.active && isReady;
    const path = isHere || !isReady ? [] : gvg_player_data.getSelfPlayer().getMoveToCityPath(this.cityId);
    this.marchButton.active = path.length > 0;
    this.state.node.active = !this.auto.active;
    this.state.node.x = this.marchButton.active ? TEXT_X_BESIDE_BUTTON : 0;
    const seconds = getMarchDuration(path, getWarNumber(GVGParamEnum.MARCH_UNIT_TIME)) / 1000;
    if (path.length > 0) this.state.text = `i18n_31610037(${TimeUtils.getFormatTime2(seconds)})`;
    else this.state.text = isHere ? "i18n_31610036" : isReady ? "i18n_12447" : "";
  }
}
