import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { lineupOf } from "../fights/lineups";
import { wingsOf } from "../growth/wings";
import type { Handlers } from "../handler";
import { type Person, peopleOf } from "../inhabitants/people";

/** The list ends with them; those behind still know their own place. */
const LONGEST = 200;
/** So many of those who are made up are in it: each costs a whole record. */
const MADE_UP = 100;

function entryOf({ id, name, record }: Person) {
  const { StringPropMgr, DecorateManager, MaxProgress } = record;
  const [leader = 0] = lineupOf(record, AppConst.MainFieldType);
  const { WingGroupId, SeniorWingId } = wingsOf(record, leader);
  return Object.assign(new GameEntity.ProgressRankInfo(), {
    Uid: id,
    Progress: MaxProgress,
    FightProp: Math.round(fightingPower(record)),
    ImageUrl: StringPropMgr.image_url,
    Name: name,
    BlopId: leader,
    GloopImage: StringPropMgr.gloop_image,
    UsingAvatar: DecorateManager.UsingAvatar,
    UsingTitle: DecorateManager.UsingTitle,
    UsingFashion: record.GloopManager.get(leader)?.FashionId ?? 0,
    UsingWing: WingGroupId,
    UsingSeniorWing: SeniorWingId,
    UsingMount: record.MountMgr.BattleMountId,
  });
}

/** Many wait before the last stage: the strongest is first. */
const byProgress = (a: Person, b: Person) => b.record.MaxProgress - a.record.MaxProgress || b.power - a.power;

export const handlers: Handlers = {
  Get_progress_rank({ id, record, players }) {
    const people = peopleOf(players);
    const real = people
      .everybody()
      .filter((person) => person.player && person.record.ServerId === record.ServerId);
    const others = [...people.madeUp()].sort((a, b) => b.power - a.power);
    const ranked = [...real, ...others.slice(0, MADE_UP)].sort(byProgress);
    const place = ranked.findIndex((person) => person.id === id) + 1;
    const power = fightingPower(record);
    const rows = ranked.slice(0, LONGEST).map((person, index) => [index + 1, entryOf(person).MsgWriteAll()]);
    return {
      RankInfo: encodeImage(Object.fromEntries(rows)),
      RankIndex: place + others.slice(MADE_UP).filter((person) => person.power > power).length,
    };
  },
};
