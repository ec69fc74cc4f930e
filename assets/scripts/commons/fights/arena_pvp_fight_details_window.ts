import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { PopUp } from "#scripts/global/windows/pop_up";
import { showFighterName } from "./arena_players";
import type { FightDetails, RoleValues } from "./fight_details";

/** A row with a gloop's damage, damage taken and healing. */
@component("ArenaDeedsRow")
export class ArenaDeedsRow extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("support") support: Node;
  @ncg({ list: "bar[1-3]:pro" }) bars: ProgressBar[];
  @ncg({ list: "bar[1-3]:pro.text:lab" }) values: Label[];

  show({ roleId, values }: RoleValues, maxValues: readonly number[], isSupport: boolean) {
    const row = GameDataRole.getRoleCfgDataById(roleId);
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + (row?.quality ?? 1));
    GF.setTexture(this.icon, GF.getLocalItemPath(row?.noumenonId ?? roleId));
    this.support.active = isSupport;
    for (const [i, bar] of this.bars.entries()) {
      const value = values[i] ?? 0;
      bar.progress = maxValues[i] > 0 ? value / maxValues[i] : 0;
      this.values[i].text = Util.formatNumber(Math.round(value));
    }
  }
}

/** One side of the fight: the player, whether they won, and a row for each of their gloops. */
@component("ArenaDeedsSide")
export class ArenaDeedsSide extends BaseComponent {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("won") wonMark: Node;
  @ncg("lost") lostMark: Node;
  @ncg({ list: "gloop[1-6]", comp: ArenaDeedsRow, type: ArenaDeedsRow }) gloops: ArenaDeedsRow[];

  show(side: FightDetails[1], isWinner: boolean) {
    const { playerInfo, fightInfo, p1MaxVars, p2MaxVars } = side;
    const { ID = 1, NickName, url, headframe } = playerInfo;
    CommonHead.createHead({ parent: this.head, url, urlFrame: headframe, scale: 0.8 });
    showFighterName(this.nameLabel, { ID, Name: NickName });
    this.wonMark.active = isWinner;
    this.lostMark.active = !isWinner;
    const fighters = fightInfo.p1Roles.map((role) => ({ role, maxValues: p1MaxVars, isSupport: false }));
    const helpers = fightInfo.p2Roles.map((role) => ({ role, maxValues: p2MaxVars, isSupport: true }));
    const all = [...fighters, ...helpers];
    for (const [i, row] of this.gloops.entries()) {
      const shown = all[i];
      row.node.active = shown !== undefined;
      if (shown) row.show(shown.role, shown.maxValues, shown.isSupport);
    }
  }
}

/** Shows what each gloop did in a fight. */
@component("arena_pvp_fight_details_window")
export class ArenaPvpFightDetailsWindow extends PopUp {
  static readonly resPath: string = "prefab/hall/arena/arena_pvp_fight_details_window";

  @ncg({ path: "window.attack", comp: ArenaDeedsSide, type: ArenaDeedsSide }) attack: ArenaDeedsSide;
  @ncg({ path: "window.defense", comp: ArenaDeedsSide, type: ArenaDeedsSide }) defense: ArenaDeedsSide;

  override onShow(details: FightDetails) {
    const hasAttackerWon = details[1].result;
    this.attack.show(details[1], hasAttackerWon);
    this.defense.show(details[2], !hasAttackerWon);
  }
}
