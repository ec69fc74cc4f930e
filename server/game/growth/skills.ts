import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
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
  const { quality, selfbreakSkillID } = row;
  const stars = tables.GloopPromoteConfigData;
  const levels = stars.getPassiveSkillLevels(quality, gloop.Star);
  const passive = row.selfpassiveSkillID.flatMap((group, index) =>
    gloop.Level >= row.selfpassiveSkillUnlockLevel[index] ? group * 1000 + (levels[index] ?? 1) : [],
  );
  const always = [row.selfInitSkill, ...passive].filter(Boolean);
  if (gloop.Level < row.selfSkillUnlockLevel) return always;
  const level = selfbreakSkillID && stars.getSkillLevel(quality, gloop.Star);
  const ownSkill = level ? selfbreakSkillID * 1000 + level : row.selfSkill;
  const extra = stars.getExtraSkillRealIds(quality, gloop.Star, row.selfextraSkillID);
  return [ownSkill, ...always, ...extra];
}

function getBookSkillIds({ SkillManager }: GamePlayer): number[] {
  return SkillManager.WearSkillRecord.values().flatMap((id) => {
    const skillBook = SkillManager.Skills.get(id);
    const group = tables.SkillConfigData.getField(id, "GroupID");
    return skillBook && group ? group * 1000 + skillBook.Level : [];
  });
}
