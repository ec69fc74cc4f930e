import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getGloopSkills } from "#scripts/game_data/rules/gloop_skills";
import { AppConst } from "#scripts/protocol/app_const";
import { getLineup } from "../fights/lineups";
import { gloopBook, tables } from "../tables";
import { getRelicSkillIds } from "./relics";

/**
 * Updates the skills that take effect in a fight: the normal attack, and those of the leading gloop, of worn
 * books and of worn relics.
 */
export function updateDerivedData(record: GamePlayer) {
  const [leader] = getLineup(record, AppConst.MainFieldType);
  const books = [...getBookSkillIds(record), ...getRelicSkillIds(record)];
  const skills = [AppConst.PlayerNormalAttckId, ...getGloopSkillIds(record, leader), ...books];
  const inEffect = record.SkillManager.takeEffectSkills;
  const groups = new Set(skills.map(getSkillGroup));
  for (const group of inEffect.keys()) if (!groups.has(Number(group))) inEffect.remove(group);
  for (const id of skills) {
    if (inEffect.get(getSkillGroup(id))?.ID === id) continue;
    const skill = new GameEntity.GameGoods();
    skill.ID = id;
    skill.Level = id % 1000;
    inEffect.add(getSkillGroup(id), skill);
  }
}

const getSkillGroup = (skill: number) => Math.floor(skill / 1000);

function getGloopSkillIds(record: GamePlayer, id: number): number[] {
  const gloop = record.GloopManager.get(id);
  const row = gloopBook.getOne(id);
  if (!gloop || !row) return [];
  const { own = 0, others } = getGloopSkills(tables.GloopPromoteConfigData, row, gloop);
  return [own, row.selfInitSkill, ...others].filter(Boolean);
}

function getBookSkillIds({ SkillManager }: GamePlayer): number[] {
  return SkillManager.WearSkillRecord.values().flatMap((id) => {
    const skillBook = SkillManager.Skills.get(id);
    const group = tables.SkillConfigData.getField(id, "GroupID");
    return skillBook && group ? group * 1000 + skillBook.Level : [];
  });
}
