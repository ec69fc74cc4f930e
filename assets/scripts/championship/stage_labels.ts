import { I18N } from "#scripts/client_core/texts/i18n";
import { ConfigLoad } from "#scripts/game_data/config_load";

interface StageLabel {
  title: string;
  chapter: number;
  stage: number;
}

const COLORED_TEXT = /<color=#[0-9a-f]{6}>(.*)<\/color>/i;
/** Distance between the IDs of two consecutive levels. The stages of a level differ in the last digit. */
const LEVEL_ID_STEP = 10;

const formatLabel = ({ title, chapter, stage }: StageLabel) => `${title} ${chapter}-${stage}`;

function findLabel(score: number): StageLabel | undefined {
  const row = ConfigLoad.FieldStateData.getDataById(score) ?? estimateStage(score);
  if (!row) return undefined;
  const title = COLORED_TEXT.exec(I18N.getCfgString(row.Title))?.[1] ?? row.Title;
  return { title, chapter: row.HighLevel, stage: row.LowLevel };
}

/**
 * Estimates the stage for a score that isn't a stage's ID: starts at the last ID below the score, and adds
 * one stage for each `LEVEL_ID_STEP` between the two, rounded up.
 */
function estimateStage(score: number) {
  const rows = ConfigLoad.FieldStateData.cfgs;
  const next = rows.findIndex(({ ID }) => ID >= score);
  if (next <= 0) return rows.at(next);
  const index = next - 1 + Math.ceil((score - rows[next - 1].ID) / LEVEL_ID_STEP);
  return rows[Math.min(index, rows.length - 1)];
}

const isHigher = (a: StageLabel, b: StageLabel) =>
  a.chapter > b.chapter || (a.chapter === b.chapter && a.stage > b.stage);

/**
 * Returns labels for the stages reached, best first. Within a difficulty, no label shows a later stage than
 * the one before it.
 */
export function getStageLabels(scores: readonly number[]): string[] {
  let last: StageLabel = { title: "i18n_100", chapter: 2, stage: 10 };
  return scores.map((score, index) => {
    const stageLabel = findLabel(score);
    const isBeyond = stageLabel && index > 0 && stageLabel.title === last.title && isHigher(stageLabel, last);
    if (stageLabel && !isBeyond) last = stageLabel;
    return formatLabel(last);
  });
}
