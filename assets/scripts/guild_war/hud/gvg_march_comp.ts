import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GVGState } from "#scripts/entity/server_constants";
import { Const } from "#scripts/global/definitions/const2";
import { setNameText } from "#scripts/global/widgets/name_text";
import { getOwnId } from "../gvg_data_prop";
import { gvg_player_data } from "../gvg_player_data";
import { GVGUtil } from "../gvg_util";
import { getBannerPath, getCitySide, getSide, sideColors } from "../map/war_sides";

const ROW_COUNT = 5;

/** Row with a marching army, its destination and the time until it arrives. */
@component("gvg_march_row")
export class GvgMarchRow extends BaseComponent {
  @ncg("banner:spr") banner: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("city:lab") cityLabel: Label;
  @ncg("time:lab") timeLabel: Label;
  private player?: gvg_player_data;

  show(player: gvg_player_data | undefined) {
    this.player = player;
    this.node.active = player !== undefined;
    const data = player?.getData();
    if (!player || !data) return;
    const isSelf = player.playerId === getOwnId();
    this.banner.frame = getBannerPath(player.GuildId);
    setNameText(this.nameLabel, data.Name, Const.NameLimitLength);
    this.nameLabel.color = isSelf ? palette.brightYellow : sideColors[getSide(player.GuildId)].text;
    this.cityLabel.text = player.getCurStayCity()?.CityName ?? "";
    const secondsLeft = (data.StateEndTime - ServerTime.getServerTimeMS()) / 1000;
    this.timeLabel.text = TimeUtils.getFormatTime2(Math.max(0, Math.ceil(secondsLeft)));
  }

  /** Moves the map to the army's destination. */
  @ccg("")
  onClick() {
    const tile = this.player?.getCurStayCity()?.getCityTileData();
    if (tile) GVGUtil.map?.lookAt(tile);
  }
}

/** Marching armies that concern the player: those of their guild, and those heading for its cities. */
@component("gvg_march_comp")
export class GVGMarchComp extends BaseComponent {
  @ncg({ list: `row[1-${ROW_COUNT}]`, comp: GvgMarchRow, type: GvgMarchRow }) rows: GvgMarchRow[];
  @ncg("none") none: Node;

  override onEnable() {
    super.onEnable();
    this.setTimer(1, this.refresh);
  }

  private refresh() {
    const marches = [...gvg_player_data.getAllPlayers().values()].filter(isOfInterest).sort(compareMarches);
    for (const [index, row] of this.rows.entries()) row.show(marches[index]);
    this.none.active = marches.length === 0;
  }
}

const isOfInterest = (player: gvg_player_data) =>
  player.State === GVGState.March && (player.isSameGuild() || getCitySide(player.getCurStayCity()) === "own");

/** Sorts the player's own army first, and the others by time of arrival. */
function compareMarches(a: gvg_player_data, b: gvg_player_data) {
  const [first, second] = [a, b].map((player) =>
    player.playerId === getOwnId() ? 0 : (player.getData()?.StateEndTime ?? 0),
  );
  return first - second;
}
