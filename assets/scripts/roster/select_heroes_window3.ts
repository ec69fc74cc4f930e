import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { LineupWindow } from "#scripts/commons/heroes/lineup_window";
import { SelectHeroesItem } from "#scripts/commons/heroes/select_heroes_item";
import { AppConst } from "#scripts/protocol/app_const";

interface JourneyParam {
  /** Number of slots for gloops that support the others. */
  aidCount: number;
  /** Slots of the gloops that the journey provides. */
  noClickIdxs: readonly number[];
}

/** The line-up for the journey to the Heavenly Palace. */
@component("select_heroes_window3")
export class SelectHeroesWindow3 extends LineupWindow<JourneyParam> {
  static readonly resPath = "prefab/hall/lineup/select_heroes_window3";

  override onLoad() {
    super.onLoad();
    const findFirstGloop = () => this.list.node.getComponentsInChildren(SelectHeroesItem)[0]?.node;
    registerGuideTargets(this, {
      tiangong_first_hero: findFirstGloop,
      tiangong_troop_main: () => this.main,
      tiangong_troop_aid: () => this.aid,
      tiangong_troop_save: () => this.saveButton.node,
    });
  }

  @ccg("sheet.optimize:but")
  onClickOptimize() {
    this.optimize();
  }

  protected override getFightType() {
    return AppConst.WestJourney;
  }

  /** Returns the text for the slot of the gloop that the journey provides, which is the only locked slot. */
  protected override getLockText() {
    return "i18n_31480052";
  }

  protected override getRules({ aidCount, noClickIdxs }: JourneyParam) {
    const [main, aid] = ["top", "aid"].map((part) =>
      GameDataLineup.getLineUpTypeIdxByType(AppConst.WestJourney, part),
    );
    return { slots: [...main, ...aid.slice(0, aidCount)], fixedSlots: noClickIdxs };
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    select_heroes_window3: JourneyParam;
  }
}
