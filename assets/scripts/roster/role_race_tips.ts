import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";

/** Add a race's number to this to get the ID of the text with its name. Races start at 1. */
const RACE_TEXT_ID_OFFSET = 31060010;
/** Distance of the bubble below the tapped icon. */
const BUBBLE_OFFSET_Y = 86;
const MAX_OFFSET_X = 190;

/** Shows the name of the race whose icon was tapped. */
@component("role_race_tips")
export class RoleRaceTips extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/role/role_race_tips";

  override clickHide = true;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.race:spr") race: Sprite;
  @ncg("window.name:lab") nameLabel: Label;

  override onShow({ race, pos }: { race: number; pos: Point }) {
    GF.setTexture(this.race, GameDataConst.RoleRacePath + race);
    this.nameLabel.text = `i18n_${RACE_TEXT_ID_OFFSET + race}`;
    const { x, y } = this.node.toLocal(pos.x, pos.y);
    this.windowNode?.setPosition(Math.max(-MAX_OFFSET_X, Math.min(MAX_OFFSET_X, x)), y - BUBBLE_OFFSET_Y);
  }
}
