import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getCityType } from "#scripts/game_data/rules/guild_war_rules";
import { openWindow } from "#scripts/global/windows/open_window";
import { gvg_city_data } from "../gvg_city_data";
import { getWar } from "../gvg_data_prop";
import { showGuildName } from "../war_appearance";
import { getBannerPath, getCitySide, getOwnGuildId, getShownGuildId, sideColors } from "./war_sides";

/**
 * Number of armies in a city, on the player's side and on all others, and whether any of them is fighting.
 */
export interface Garrison {
  own: number;
  others: number;
  isFighting: boolean;
}

/** A city on the map, with its owner and its armies. */
@component("gvg_city_comp")
export class GvgCityComp extends BaseComponent {
  @ncg("ring:spr") ring: Sprite;
  @ncg("building:spr") building: Sprite;
  @ncg("banner:spr") banner: Sprite;
  @ncg("info") info: Node;
  @ncg("info.home") home: Node;
  @ncg("swords") swords: Node;
  @ncg({ path: "hp", type: "ProgressBar" }) hp: ProgressBar;
  @ncg("info.plate.name:lab") nameLabel: Label;
  @ncg("info.guild:lab") guildLabel: Label;
  @ncg("info.own") own: Node;
  @ncg("info.own.count:lab") ownCountLabel: Label;
  @ncg("info.others") others: Node;
  @ncg("info.others.count:lab") othersCountLabel: Label;
  private cityId = 0;

  show(cityId: number) {
    this.cityId = cityId;
    const { BuildingImage = "" } = ConfigLoad.GVGMapRelationConfigData.getOne(cityId) ?? {};
    const { Scale = 1, PoseY = 0 } = getCityType(ConfigLoad, cityId) ?? {};
    this.building.frame = `gvg/images/map/${BuildingImage}`;
    this.building.node.scale = Scale;
    this.building.node.y += PoseY;
    this.nameLabel.text = this.city?.CityName ?? "";
    this.refresh();
  }

  /** Shows the city's owner and the health of its walls. */
  refresh() {
    const { city } = this;
    if (!city) return;
    const side = getCitySide(city);
    const shownGuildId = getShownGuildId(city);
    const guild = getWar().getGuildData(shownGuildId);
    this.ring.node.active = side !== "free";
    this.ring.color = sideColors[side].face;
    this.banner.frame = getBannerPath(shownGuildId);
    this.nameLabel.color = this.guildLabel.color = sideColors[side].text;
    this.guildLabel.node.active = guild !== undefined;
    if (guild) showGuildName(this.guildLabel, guild.GuildName);
    this.home.active = getWar().getGuildData(getOwnGuildId())?.HomeId === this.cityId;
    this.hp.node.active = city.HP < city.CityMaxHp;
    this.hp.progress = city.HP / (city.CityMaxHp || 1);
  }

  showGarrison({ own, others, isFighting }: Garrison) {
    this.own.active = own > 0;
    this.others.active = others > 0;
    this.ownCountLabel.text = own;
    this.othersCountLabel.text = others;
    this.swords.active = isFighting;
  }

  @ccg("")
  onClick() {
    openWindow("gvg_city_details_window", { cityId: this.cityId });
  }

  private get city() {
    return gvg_city_data.getCity(this.cityId);
  }
}
