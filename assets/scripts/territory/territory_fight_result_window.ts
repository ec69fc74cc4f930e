import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { showRewards } from "#scripts/game_data/show_rewards";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { TerritoryManager } from "./gamedata_territory";
import { TerritoryFight } from "./territory_const";

const MAX_SIZE = { width: 230, height: 190 };
const MAX_SCALE = 1.2;

/** Result of a territory fight, with a different image for each kind of fight. */
@component("territory_fight_result_window")
export class TerritoryFightResultWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_fight_result_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("win") win: Node;
  @ncg("lose") lose: Node;
  @ncg({ path: "win.hero", type: "Skeleton" }) winner: Skeleton;
  @ncg({ path: "lose.hero", type: "Skeleton" }) loser: Skeleton;
  @ncg({ list: "win.win[1-4]" }) winImages: Node[];
  @ncg({ list: "lose.lose[1-4]" }) lossImages: Node[];

  override onShow() {
    const { fightWin = false, fightType, bbqType = 3, hero = FIRST_GLOOP_ID } = TerritoryManager.fight ?? {};
    this.win.active = fightWin;
    this.lose.active = !fightWin;
    for (const images of [this.winImages, this.lossImages])
      for (const [kind, image] of images.entries()) image.active = kind === fightType;
    for (const images of [this.winImages, this.lossImages])
      GF.setTexture(images[TerritoryFight.BBQ], `images/farm/dish_${bbqType}`);
    const [figure, animation] = fightWin ? ([this.winner, "win"] as const) : ([this.loser, "hurt"] as const);
    fitFigure(figure, GameDataRole.getSelfViewRoleId(hero), MAX_SIZE, MAX_SCALE, { animation });
    if (fightWin) AudioHelper.playEffect(Const.Music.Complete);
  }

  @ccg("close")
  onClickClose() {
    const { fight } = TerritoryManager;
    if (fight?.RescueReward) showRewards(fight.RescueReward);
    if (fight) fight.RescueReward = undefined;
    this.close();
  }
}
