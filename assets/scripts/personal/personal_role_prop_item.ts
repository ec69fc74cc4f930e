import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { formatPropValue } from "#scripts/commons/goods/bonus_texts";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";

/** A property of the player and its value. */
@component("personal_role_prop_item")
export class PersonalRolePropItem extends BaseComponent {
  static readonly resPath = "prefab/hall/personal/role/personal_role_prop_item";

  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("value:lab") valueLabel: Label;

  initData({ prop }: { prop: string }) {
    const { name, res } = GameDataConst.FightBaseProp[prop];
    this.nameLabel.text = name;
    this.valueLabel.text = formatPropValue(prop, GameDataPlayer.getGamePlayerPropValue(prop));
    this.icon.node.active = res !== undefined;
    if (res) GF.setTexture(this.icon, GameDataConst.FightPropIcon + res);
  }
}
