import { ClientDelegate } from "#scripts/battle/client/client_delegate";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { formatSkillText } from "#scripts/commons/heroes/skill_text";
import type { GameGoods } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { WornGoods } from "./worn_goods";

export const MaxSkillPos = 6;

/** Text with a skill's damage and cooldown. */
const DAMAGE_TEXT = "i18n_31090003";

/**
 * Skill books. The ones that the player wears add their skills to fights, and all of them raise the attack.
 */
export class GameDataSkillClass extends WornGoods {
  constructor() {
    super({
      slotCount: MaxSkillPos,
      lockKey: SystemTargetType.SKILL_POS,
      notWornText: "i18n_1158",
      choosingEvent: GameEventType.SELECT_SKILL_ITEM,
    });
  }

  override init() {
    super.init();
    const notifySlots = () => Notifier.trigger(GameEventType.SKILL_EQUIP_RED);
    register_handler("GameSkillManager", "Skills", () => Notifier.trigger(GameEventType.GAME_DATA_GOODS));
    register_handler("GameSkillManager", "WearSkillRecord", () => {
      Notifier.trigger(GameEventType.GAME_DATA_GOODS);
      Notifier.trigger(GameEventType.GAME_DATA_SKILL_RECODE);
      notifySlots();
    });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, notifySlots, this);
  }

  override get allIds() {
    return ConfigLoad.SkillConfigData.getAllID();
  }

  override get ownedItems() {
    return this.getBagManager().Skills;
  }

  override get worn() {
    return this.getBagManager().WearSkillRecord;
  }

  override getBagManager() {
    return GameDataPlayer.getGamePlayer().SkillManager;
  }

  override getInfoById(itemId: number) {
    return ConfigLoad.SkillConfigData.getOne(itemId);
  }

  /** Upgrades a skill book, or all of them if `itemId` is 0. */
  override upgradeItem(itemId: number) {
    return sendRequestOnce("SkillUpgrade", { ItemId: itemId });
  }

  getBagAllSkills() {
    return this.ownedItems;
  }

  getAllSkills() {
    return this.allIds;
  }

  getWearSkills() {
    return this.worn;
  }

  hasWornSkill() {
    return this.isAnyWorn;
  }

  /** Returns the ID of the skill that a book teaches at a level, by default at the book's current level. */
  getSkillIdByItemID(itemId: number, level = this.getBagInfoById(itemId)?.Level ?? 1) {
    return (this.getInfoById(itemId)?.GroupID ?? 0) * 1000 + level;
  }

  /** Text that describes the book's skill. */
  getDescription(itemId: number, level: number) {
    const skill = ClientDelegate.getSkillData().getDataById(this.getSkillIdByItemID(itemId, level));
    if (!skill) return "";
    const damage = Math.round(100 * skill.Damage);
    return formatSkillText(`${skill.SkillInfo}\n${DAMAGE_TEXT}(${damage}%,${skill.CoolDown / TIME_ONE_SEC})`);
  }

  isSkillPosUnlock(slot: number) {
    return this.isSlotUnlock(slot);
  }

  isEquipSkillRed() {
    return this.hasFreeSlot;
  }

  skillWear(slot: number) {
    this.wearSelectedItem(slot);
  }

  /** Highest ID among the player's books; 0 without any. */
  getMaxSkill() {
    return this.highestOwnedId;
  }

  /** Returns the damage of the book's skill relative to its cooldown. */
  protected override getStrength({ ID }: GameGoods) {
    const skill = ClientDelegate.getSkillData().getDataById(this.getSkillIdByItemID(ID));
    return skill ? (skill.Damage * skill.DamageTimes) / skill.CoolDown : 0;
  }

  protected override requestWear(ItemId: number, Position: number) {
    return sendRequest("SkillWear", { ItemId, Position });
  }

  protected override requestWearAll(ItemIds: number[]) {
    void sendRequest("SkillWearMulti", { ItemIds });
  }
}

export const GameDataSkill = new GameDataSkillClass();

bus.setModule("gamedata_skill", GameDataSkill);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_skill: GameDataSkillClass;
  }
}
