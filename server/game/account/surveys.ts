import { GameMap } from "#scripts/entity/game_map";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { Code, Refusal } from "../refusal";

/** What the operators ask their players, and pay whoever answers. Without a page nobody is asked. */
export const survey = { sid: "", url: "", rewards: [] as string[] };

/** The field that says so in the record of a survey. */
const ANSWERED = 0;

export const handlers: Handlers = {
  RoleQuestionnaire({ record }, { Sid }) {
    const { Questionnaires } = record.Questionnaire;
    if (!survey.url || Sid !== survey.sid) throw new Refusal(Code.JustEnded);
    if (Questionnaires.get(survey.sid)) throw new Refusal(Code.AlreadyClaimed);
    const answered = new GameMap();
    answered.add(ANSWERED, 1);
    Questionnaires.add(survey.sid, answered);
    return { Sid, Rewards: give(record, parseItems(survey.rewards)) };
  },
};
