import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { LineupWindow } from "#scripts/commons/heroes/lineup_window";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";

interface WarLineupParam {
  /** Number of slots for gloops that only help. */
  aidCount: number;
  lineup: readonly number[];
  onConfirm(gloopIds: readonly number[]): unknown;
}

/** Lets the player choose the line-up before their team returns to the war. */
@component("gvg_setlineup_window")
export class GvgSetLineupWindow extends LineupWindow<WarLineupParam> {
  static readonly resPath = "gvg/prefab/gvg_setlineup_window";

  @ccg("sheet.optimize:but")
  onClickOptimize() {
    this.optimize();
  }

  protected override getFightType() {
    return AppConst.GuildGVGType;
  }

  protected override getSavedLineup({ lineup }: WarLineupParam) {
    return lineup;
  }

  protected override getRules({ aidCount }: WarLineupParam) {
    const [main, aid] = ["top", "aid"].map((part) =>
      GameDataLineup.getLineUpTypeIdxByType(AppConst.GuildGVGType, part),
    );
    return { slots: [...main, ...aid.slice(0, aidCount)] };
  }

  protected override save(gloopIds: readonly number[]) {
    if (gloopIds.length === 0) return GF.showTip("i18n_1006");
    (this.showParam as WarLineupParam).onConfirm(gloopIds);
    this.close();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    gvg_setlineup_window: WarLineupParam;
  }
}
