import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { LineupWindow } from "#scripts/commons/heroes/lineup_window";
import { GF } from "#scripts/global/definitions/global_functions";

interface LineupParam {
  /** Number of slots for gloops that support the others. */
  aidCount: number;
  fightType: number;
  /** Path of the image behind the slots. */
  topbg?: string;
}

/** A line-up of three gloops that fight, and others that support them. */
@component("select_heroes_window2")
export class SelectHeroesWindow2 extends LineupWindow<LineupParam> {
  static readonly resPath: string = "prefab/hall/lineup/select_heroes_window2";

  @ncg("topbg:spr") topBackground: Sprite;

  override onLoad() {
    super.onLoad();
    registerGuideTargets(this, { pvp_troop_main: () => this.main, pvp_troop_aid: () => this.aid });
  }

  override onShow(param: LineupParam) {
    if (param.topbg) GF.setTexture(this.topBackground, param.topbg);
    super.onShow(param);
  }

  @ccg("sheet.optimize:but")
  onClickOptimize() {
    this.optimize();
  }

  protected override getFightType({ fightType }: LineupParam) {
    return fightType;
  }

  protected override getRules({ fightType, aidCount }: LineupParam) {
    const [main, aid] = ["top", "aid"].map((part) => GameDataLineup.getLineUpTypeIdxByType(fightType, part));
    return { slots: [...main, ...aid.slice(0, aidCount)] };
  }
}
