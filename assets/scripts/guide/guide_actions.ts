import { clock } from "#engine/clock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import type { GuideAction } from "#scripts/commons/guide/guide_def";
import { FightManager } from "#scripts/fight/fight_manager";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump } from "#scripts/global/definitions/jump";
import { openNamedWindow } from "#scripts/global/windows/open_window";

/** Device time in milliseconds before which no step starts; 0 for none. */
export const guideBlock = { until: 0 };

const actions: Readonly<Record<string, ((action: GuideAction) => void) | undefined>> = {
  pause_fight: () => FightManager.pause(),
  resume_fight: () => FightManager.resume(),
  auto_scroll: ({ name, index, id }) =>
    Notifier.trigger(GameEventType.GUIDE_AUTO_SCROLL, { name, index, id }),
  jump: ({ target = "" }) => Jump.to(target),
  open_window: ({ name = "" }) => openNamedWindow(name),
  set_guide_flag: ({ name = "" }) => GameDataGuide.setGuideFlag(name),
  set_block: ({ time = 0 }) => {
    guideBlock.until = clock.now() + time * TIME_ONE_SEC;
  },
  auto_select_seed: () => getFeature("GameDataFarm").autoSelectSeed(),
  clear_select_seed: () => getFeature("GameDataFarm").clearSelectSeed(),
};

export function runActions(guideActions: readonly GuideAction[] = []) {
  for (const action of guideActions) actions[action.type]?.(action);
}
