import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GameGoods } from "#scripts/entity/roster_records";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { propertyNames, propValue } from "../properties";
import { vipLevelOf } from "../shop/vip_level";
import type { Person } from "./people";

/** The guild as a card names it. */
interface CardGuild {
  id: number;
  name: string;
  icon: number;
}

/** What others see of somebody, for `DisplayCardInfo`: `{ Data: encodeImage(cardOf(person).MsgWriteAll()) }`. */
export function cardOf({ id, record }: Person, guild?: CardGuild) {
  const card = new GameEntity.DisplayCardInfo();
  const { StringPropMgr, DecorateManager, EquipManager, PartnerManager, SkillManager, MountMgr } = record;
  Object.assign(card, {
    PlayerUid: id,
    Name: StringPropMgr.nick,
    ImageUrl: StringPropMgr.image_url,
    ServerId: record.ServerId,
    Fp: fightingPower(record),
    MineDepth: record.MineManager.Deep,
    GuildId: guild?.id ?? 0,
    GuildName: guild?.name ?? "",
    GuildIcon: guild?.icon ?? 0,
    GloopImage: StringPropMgr.gloop_image,
    UsingAvatar: DecorateManager.UsingAvatar,
    UsingTitle: DecorateManager.UsingTitle,
    MountId: MountMgr.BattleMountId,
    MountStar: MountMgr.MountSkins.get(MountMgr.BattleMountId)?.Level ?? 0,
    Vip: vipLevelOf(record).Level,
  });
  for (const [place, Name] of propertyNames.entries()) {
    const item = Object.assign(new GameEntity.GamePlayerPropItem(), { Name, Value: propValue(record, Name) });
    card.PropInfo.add(place, item);
  }
  show(card.EquipInfo, EquipManager.Equips, [EquipManager.WeaponPos, EquipManager.ArmorPos]);
  show(card.PartnerInfo, PartnerManager.Partners, PartnerManager.BattleRecord.values());
  show(card.SkillInfo, SkillManager.Skills, SkillManager.WearSkillRecord.values());
  showGloops(card, record);
  return card;
}

/** Only what is worn, by its place. */
function show(shown: GameObjectMap<GameGoods>, owned: GameObjectMap<GameGoods>, worn: readonly unknown[]) {
  for (const [place, id] of worn.entries()) {
    const item = owned.get(Number(id));
    if (item) shown.add(place + 1, copyOf(item, new GameEntity.GameGoods()));
  }
}

function showGloops(card: InstanceType<typeof GameEntity.DisplayCardInfo>, record: Person["record"]) {
  const { GloopToWing, WingToSeniorWing, SeniorWings } = record.WingsManager;
  for (const type of record.LineupMgr.keys()) {
    const lineup = record.LineupMgr.get(type);
    if (lineup) card.LineupInfo.add(type, copyOf(lineup, new GameEntity.LineupManager()));
  }
  for (const gloop of record.GloopManager.values()) {
    const shown = copyOf(gloop, new GameEntity.GameGloop());
    shown.WingGroupId = Number(GloopToWing.get(gloop.ID)) || 0;
    const senior = Number(WingToSeniorWing.get(shown.WingGroupId)) || 0;
    shown.SeniorWingId = senior && 100 * senior + (SeniorWings.get(senior)?.Level ?? 1);
    card.GloopInfo.add(gloop.ID, shown);
  }
}

/** A record belongs to one holder: that of the player keeps its own. */
function copyOf<Item extends { MsgWriteAll(): object; MsgReadFromBuffer(image: never): void }>(
  item: Item,
  copy: Item,
) {
  copy.MsgReadFromBuffer(item.MsgWriteAll() as never);
  return copy;
}
