import { I18N } from "#scripts/client_core/texts/i18n";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { EventMoment } from "#scripts/game_data/rules/event_times";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";

/** Text that says when the season ends, or when the next one begins. */
export function formatSeasonTime({ state, leftTime }: EventMoment) {
  const key = state === ActivityTimeState.running ? "i18n_31460001" : "i18n_31460002";
  // Translate the time first: it has parameters itself, and parameters can't contain brackets.
  return `${key}(${I18N.getCfgString(TimeUtils.getFormatTime5(leftTime))})`;
}
