import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import { TerritoryManager } from "./gamedata_territory";
import { drawAvatar, openPlayerCard } from "./territory_avatars";
import { getOwnId, type Member } from "./territory_lands";

/** A player in the list of camps. `Rank` is 0 in lists other than the ranking. */
export type Neighbor = Member & { Rank: number };

const LIEGE_SCALE = 0.5;

/** A player in the list of camps, with their liege, barbecue and farm animal. */
@component("territory_neighbor_item")
export class TerritoryNeighborItem extends BaseComponent {
  @ncg("layout.left") rankArea: Node;
  @ncg({ list: "layout.left.rank_[1-4]" }) rankIcons: Node[];
  @ncg("layout.left.rank_4.rank:lab") rankLabel: Label;
  @ncg("layout.middle.icon:spr") avatar: Sprite;
  @ncg("layout.middle.icon_other_m") liegeMark: Node;
  @ncg("layout.middle.icon_other_m.mask.m_icon:spr") liegeAvatar: Sprite;
  @ncg("layout.middle.n_name:lab") nameLabel: Label;
  @ncg("layout.middle.fp:lab") powerLabel: Label;
  @ncg({ list: "layout.middle.icon_meat_[1-3]" }) dishes: Node[];
  @ncg("layout.middle.state") occupiedMark: Node;
  @ncg("layout.middle.spcrop:spr") crop: Sprite;
  @ncg("btn_go") visitButton: Node;
  private playerId = 0;

  updateView(_index: number, member: Neighbor) {
    const { PlayerUid, Name, Fp, BBQ } = member;
    this.playerId = PlayerUid;
    drawAvatar(this.avatar.node, member);
    this.showLiege(member);
    this.showRank(member.Rank);
    setNameText(this.nameLabel, GF.limitString("char", Name, Const.NameLimitLength, "..."));
    this.powerLabel.text = Util.formatNumber(Fp);
    const type = BBQ.State > BBQ_state.empty ? BBQ.Type : 0;
    for (const [index, dish] of this.dishes.entries()) dish.active = index + 1 === type;
    this.occupiedMark.active = BBQ.State === BBQ_state.occupied;
    this.visitButton.active = BBQ.State !== BBQ_state.uninit && PlayerUid !== getOwnId();
    this.showCrop(member.FarmCropId);
  }

  @ccg("layout.middle.btn")
  onPlayerDetailClick() {
    openPlayerCard(this.playerId);
  }

  @ccg("btn_go")
  onGoTerritoryClick() {
    TerritoryManager.gotoOtherTerritory(this.playerId);
  }

  private showLiege({ MasterPlayerUid, MasterGloopImage, MasterImageUrl, MasterUsingAvatar }: Member) {
    this.liegeMark.active = MasterPlayerUid > 0;
    if (!MasterPlayerUid) return;
    const liege = {
      PlayerUid: MasterPlayerUid,
      GloopImage: MasterGloopImage,
      ImageUrl: MasterImageUrl,
      UsingAvatar: MasterUsingAvatar,
    };
    drawAvatar(this.liegeAvatar.node, liege, { scale: LIEGE_SCALE });
  }

  private showRank(rank: number) {
    this.rankArea.active = rank > 0;
    const shownIcon = Math.min(rank, this.rankIcons.length);
    for (const [index, node] of this.rankIcons.entries()) node.active = index + 1 === shownIcon;
    this.rankLabel.text = `${rank}`;
  }

  private showCrop(cropId: number) {
    this.crop.node.active = cropId > 0;
    if (cropId) GF.setTexture(this.crop, `images/hall/share/farm_${cropId}`);
  }
}
