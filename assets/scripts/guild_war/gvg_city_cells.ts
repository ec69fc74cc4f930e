import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GVGState } from "#scripts/entity/server_constants";
import { Const } from "#scripts/global/definitions/const2";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "./gamedata_gvg";
import type { CityMarch } from "./gvg_city_data";
import { gvg_player_data } from "./gvg_player_data";
import { getBannerPath } from "./map/war_sides";
import { showAvatar, showGuildName } from "./war_appearance";

function showPlayer(avatar: Node, name: Label, playerId: number, scale: number) {
  const player = gvg_player_data.getPlayer(playerId);
  showAvatar(avatar, player.getHeadUrl(), scale);
  setNameText(name, player.getData()?.Name, Const.NameLimitLength);
  return player;
}

/** A player who is in a city or on the way there, as a small cell in the city's details. */
@component("gvg_city_details_player_cell1")
export class GvgCityPlayerCell extends CommonTableCell {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("banner:spr") banner: Sprite;

  override updateView(_index: number, { pIds: [playerId] }: CityMarch) {
    const player = showPlayer(this.head, this.nameLabel, playerId, 0.76);
    this.banner.frame = getBannerPath(player.GuildId);
  }
}

/** Two players fighting each other, or one attacking the city walls. */
@component("gvg_city_details_player_cell2")
export class GvgCityFightCell extends CommonTableCell {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("head2") otherHead: Node;
  @ncg("name2:lab") otherNameLabel: Label;
  @ncg("walls") walls: Node;

  override updateView(_index: number, { pIds: [playerId, otherId] }: CityMarch) {
    showPlayer(this.head, this.nameLabel, playerId, 0.76);
    this.otherHead.active = this.otherNameLabel.node.active = otherId !== undefined;
    this.walls.active = otherId === undefined;
    if (otherId !== undefined) showPlayer(this.otherHead, this.otherNameLabel, otherId, 0.76);
  }
}

/** An army in a city's list, with a button while the player's own army can attack it. */
@component("gvg_city_march_cell_1")
export class GvgCityMarchCell extends CommonTableCell {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("banner:spr") banner: Sprite;
  @ncg("guild:lab") guildLabel: Label;
  @ncg("power:lab") powerLabel: Label;
  @ncg("state:lab") stateLabel: Label;
  @ncg("btn_fight") button: Node;
  private playerId = 0;

  override onLoad() {
    super.onLoad();
    // An army can be attacked as soon as it arrives, so check every second.
    this.schedule(this.showState, 1);
  }

  override updateView(_index: number, { pIds: [playerId] }: CityMarch) {
    this.playerId = playerId;
    const player = showPlayer(this.head, this.nameLabel, playerId, 0.86);
    this.banner.frame = getBannerPath(player.GuildId);
    showGuildName(this.guildLabel, GameDataGVG.getGuildData(player.GuildId)?.GuildName ?? "");
    this.powerLabel.text = Util.formatNumber(Math.floor(player.getData()?.PlayerFp ?? 0));
    this.showState();
  }

  private showState() {
    const player = gvg_player_data.getPlayer(this.playerId);
    this.button.active = player.isCanBeFight();
    const secondsLeft = ((player.getData()?.StateEndTime ?? 0) - ServerTime.getServerTimeMS()) / 1000;
    this.stateLabel.text =
      player.State === GVGState.March
        ? `i18n_31610037(${TimeUtils.getFormatTime2(Math.max(0, secondsLeft))})`
        : "";
  }

  @ccg("btn_fight")
  onClickFight() {
    const { playerId } = this;
    // Close the list, because the fight is shown on the map.
    const closeList = ({ Code }: { Code?: number }) => {
      if (!Code) ViewFactory.closeWindow("gvg_city_march_window");
    };
    void runExclusively("gvg fight", () => GameDataGVG.c2sGVGFightPlayer(playerId, closeList));
  }
}

/** A fight that is going on in a city. */
@component("gvg_city_march_cell_2")
export class GvgCityMarchFightCell extends GvgCityFightCell {}
