import type { FightingPlayer } from "#scripts/battle/client/client_base";
import { GameGoods } from "#scripts/entity/roster_records";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop } from "#server/game/bag";
import { setLineup } from "#server/game/fights/lineups";
import { settle } from "#server/game/settle";
import { createNewPlayer } from "../server/game/new_player";

export const GLOOP_IDS = [19010001, 19010002, 19010003];
export const ARTIFACT_ID = 11133011;
/** Skill books: one with a normal hit, and one that sometimes stuns. */
const BOOK_IDS = [11051001, 11051020];
const PET_IDS = [11041001, 11041013];
const WING_ID = 11150101;
/** A wing whose skill is triggered by hits. */
const SENIOR_WING_ID = 11230001;

const createItem = (Level: number) => Object.assign(new GameGoods(), { Level });

/** Creates a player with a bit of everything: three gloops, skills, pets, an artifact and a wing. */
export function createFighter(strength: number, id = 7) {
  const player = createNewPlayer(id);
  const { record } = player;
  for (const gloop of GLOOP_IDS.slice(1)) addGloop(record, gloop);
  setLineup(record, AppConst.MainFieldType, GLOOP_IDS);
  for (const [slot, book] of BOOK_IDS.entries()) {
    record.SkillManager.Skills.add(book, createItem(1));
    record.SkillManager.WearSkillRecord.add(slot + 1, book);
  }
  for (const [slot, pet] of PET_IDS.entries()) {
    record.PartnerManager.Partners.add(pet, createItem(1));
    record.PartnerManager.BattleRecord.add(slot + 1, pet);
  }
  record.ArtifactManager.Artifacts.add(ARTIFACT_ID, createItem(1));
  Object.assign(record.GloopManager.get(GLOOP_IDS[0]) ?? {}, { ArtifactId: ARTIFACT_ID });
  const wings = record.WingsManager;
  wings.Wings.add(WING_ID, createItem(5));
  wings.GloopToWing.add(GLOOP_IDS[0], WING_ID);
  wings.WingToGloop.add(WING_ID, GLOOP_IDS[0]);
  wings.SeniorWings.add(SENIOR_WING_ID, createItem(1));
  wings.WingToSeniorWing.add(WING_ID, SENIOR_WING_ID);
  wings.SeniorWingToWing.add(SENIOR_WING_ID, WING_ID);
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = strength;
  settle(player);
  (record as FightingPlayer)._auto_skill = true;
  return player;
}
