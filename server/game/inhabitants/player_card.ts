import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GameGoods } from "#scripts/entity/roster_records";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { getLineup } from "../fights/lineups";
import { getPropValue, propertyNames } from "../properties";
import { getShownVipLevel } from "../shop/vip_level";
import { tables } from "../tables";
import { isInhabitant, type Person } from "./player_directory";
import { createSeededRandom, pickRandomWith } from "./seeded_random";

/**
 * Line-ups that every card shows, even if the player never chose them, because the card can be opened from
 * these fights.
 */
const SHOWN_LINEUPS = [AppConst.ArenaPVPType, AppConst.WorldBossType];

interface CardGuild {
  id: number;
  name: string;
  icon: number;
}

/** Returns what others see of a person, for `DisplayCardInfo`. */
export function createPlayerCard({ id, name, record }: Person, guild?: CardGuild) {
  const card = new GameEntity.DisplayCardInfo();
  const { StringPropMgr, DecorateManager, EquipManager, PartnerManager, SkillManager, MountMgr } = record;
  Object.assign(card, {
    PlayerUid: id,
    Name: name,
    ImageUrl: StringPropMgr.image_url,
    ServerId: record.ServerId,
    Fp: getFightingPower(record),
    MineDepth: record.MineManager.Deep,
    RegionId: record.RegionMgr.ID || getProvinceId(id),
    GuildId: guild?.id ?? 0,
    GuildName: guild?.name ?? "",
    GuildIcon: guild?.icon ?? 0,
    GloopImage: StringPropMgr.gloop_image,
    UsingAvatar: DecorateManager.UsingAvatar,
    UsingTitle: DecorateManager.UsingTitle,
    MountId: MountMgr.BattleMountId,
    MountStar: MountMgr.MountSkins.get(MountMgr.BattleMountId)?.Level ?? 0,
    Vip: getShownVipLevel(record),
  });
  for (const [index, Name] of propertyNames.entries())
    card.PropInfo.getOrCreate(index, { Name, Value: getPropValue(record, Name) });
  addWornItems(card.EquipInfo, EquipManager.Equips, [EquipManager.WeaponPos, EquipManager.ArmorPos]);
  addWornItems(card.PartnerInfo, PartnerManager.Partners, PartnerManager.BattleRecord.values());
  addWornItems(card.SkillInfo, SkillManager.Skills, SkillManager.WearSkillRecord.values());
  addGloops(card, record);
  return card;
}

/**
 * Returns the province of an inhabitant, or 0 for a player, because only the player's own client knows
 * theirs.
 */
function getProvinceId(id: number) {
  const lands = Object.values(tables.ProvinceConfigData.getAll());
  return isInhabitant(id) ? pickRandomWith(createSeededRandom("home", id), lands).ID : 0;
}

/** Adds the worn items to the card, by slot. */
function addWornItems(
  shownItems: GameObjectMap<GameGoods>,
  ownedItems: GameObjectMap<GameGoods>,
  worn: readonly unknown[],
) {
  for (const [slot, id] of worn.entries()) {
    const item = ownedItems.get(Number(id));
    if (item) shownItems.add(slot + 1, copyInto(item, new GameEntity.GameGoods()));
  }
}

function addGloops(card: InstanceType<typeof GameEntity.DisplayCardInfo>, record: Person["record"]) {
  const { GloopToWing, WingToSeniorWing, SeniorWings } = record.WingsManager;
  for (const type of new Set([...record.LineupMgr.keys().map(Number), ...SHOWN_LINEUPS])) {
    const { GloopIds } = card.LineupInfo.getOrCreate(type);
    for (const [slot, gloop] of getLineup(record, type).entries()) GloopIds.add(slot, gloop);
  }
  for (const gloop of record.GloopManager.values()) {
    const shownGloop = copyInto(gloop, new GameEntity.GameGloop());
    shownGloop.WingGroupId = Number(GloopToWing.get(gloop.ID)) || 0;
    const senior = Number(WingToSeniorWing.get(shownGloop.WingGroupId)) || 0;
    shownGloop.SeniorWingId = senior && 100 * senior + (SeniorWings.get(senior)?.Level ?? 1);
    card.GloopInfo.add(gloop.ID, shownGloop);
  }
}

/** Copies `item` into `copy`, because an object can only belong to one record. */
function copyInto<Item extends { MsgWriteAll(): object; MsgReadFromBuffer(image: never): void }>(
  item: Item,
  copy: Item,
) {
  copy.MsgReadFromBuffer(item.MsgWriteAll() as never);
  return copy;
}
