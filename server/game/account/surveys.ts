import { GameMap } from "#scripts/entity/game_map";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { Code, RequestError } from "../request_error";

/** The operators' survey, and the rewards for taking part. Without a `url`, players aren't asked. */
export const survey = { sid: "", url: "", rewards: [] as string[] };

/** Key that marks a survey as answered, in the survey's map in the record. */
const ANSWERED_KEY = 0;

export const handlers: Handlers = {
  RoleQuestionnaire({ record }, { Sid }) {
    const { Questionnaires } = record.Questionnaire;
    if (!survey.url || Sid !== survey.sid) throw new RequestError(Code.JustEnded);
    if (Questionnaires.get(survey.sid)) throw new RequestError(Code.AlreadyClaimed);
    const answered = new GameMap();
    answered.add(ANSWERED_KEY, 1);
    Questionnaires.add(survey.sid, answered);
    return { Sid, Rewards: give(record, parseItems(survey.rewards)) };
  },
};
