import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** Number of blocks that players have dug for a home region, and the region's ID. */
export type LandEntry = readonly [count: number, unused: number, land: number];

const MEDAL_COUNT = 3;

/** A home region in the ranking. */
@component("mine_region_rank_cell")
export class MineRegionRankCell extends CommonTableCell {
  @ncg("selfBg") selfBg: Node;
  @ncg({ path: "medal:spr", type: "Node" }) medal: Node;
  @ncg("number:lab") number: Label;
  @ncg("name:lab") land: Label;
  @ncg("count:lab") count: Label;

  override updateView(index: number, [count, , land]: LandEntry) {
    const rank = index + 1;
    const hasMedal = rank <= MEDAL_COUNT;
    this.selfBg.active = land === GameDataPlayer.getGamePlayer().RegionMgr.ID;
    this.medal.active = hasMedal;
    if (hasMedal) GF.setTexture(this.medal, `images/icon/rank_${rank}`);
    this.number.text = hasMedal ? "" : `${rank}`;
    this.land.text = ConfigLoad.ProvinceConfigData.getField(land, "name") ?? "";
    this.count.text = Util.formatNumber(count, 100_000);
  }
}
