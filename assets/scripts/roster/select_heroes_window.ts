import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { LineupDraft } from "#scripts/commons/heroes/lineup_draft";
import { LineupWindow } from "#scripts/commons/heroes/lineup_window";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";

interface MainLineParam {
  fieldType?: number;
}

/** The line-up for the main line. Its slots unlock one after another. */
@component("select_heroes_window")
export class SelectHeroesWindow extends LineupWindow<MainLineParam | undefined> {
  static readonly resPath = "prefab/hall/lineup/select_heroes_window";

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, this.onProgress, this);
  }

  protected override getFightType(param: MainLineParam | undefined) {
    return param?.fieldType ?? AppConst.MainFieldType;
  }

  protected override getRules(param: MainLineParam | undefined) {
    const length = GameDataLineup.getSlotCount(this.getFightType(param));
    return { slots: Array.from({ length }, (_, slot) => slot), closesGaps: true };
  }

  protected override getLockText(slot: number) {
    return GameDataLineup.getLockText(slot);
  }

  /**
   * Shows another slot if a new stage has unlocked one, because the main line continues behind the window.
   * Otherwise nothing is redrawn, because that would restart the animations.
   */
  private onProgress() {
    if (!this.isShow) return;
    const rules = this.getRules(this.showParam);
    if (rules.slots.length === this.draft.slots.length) return;
    this.draft = new LineupDraft(this.draft.ids, rules);
    this.showSlots();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    select_heroes_window: MainLineParam | undefined;
  }
}
