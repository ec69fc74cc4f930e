import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import {
  BBQ_state,
  DomainDataUpdateType,
  DomainReportType,
  TerritorySubFuncType,
} from "#scripts/game_data/rules/territory_rules";
import { give } from "../bag";
import { seconds } from "../days";
import { farmImage, farmNews } from "../farm/farm_land";
import { findGuild, memberIds } from "../guild/guild_book";
import type { Handlers } from "../handler";
import type { Face } from "../inhabitants/faces";
import { nearestFirst, type Person, peopleOf, personOf } from "../inhabitants/people";
import { COIN } from "../items";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { bind, broughtBy, emptyTributeBox, liegeOf, tributeFor, vassalsOf } from "./territory_bonds";
import type { Stake } from "./territory_book";
import { landFaceOf } from "./territory_faces";
import { boxOf, grillOf, grillState, leaveGrill, stakeState } from "./territory_grills";
import { checkUnlocked, energyOf, keepEnergyWithin, openHome, openParts, seeHome } from "./territory_homes";
import { fillBarbecue, memberList, memberOf } from "./territory_members";
import { pendingNews, reportTo, tell, tellOwner } from "./territory_news";
import { receiveCallers } from "./territory_visits";

/** Number of helpers beside the three that fight, as in all other line-ups. */
const HELPERS = 3;
/** Maximum number of real players in the list of neighbors: the nearest in power. */
const MOST_PLAYERS = 10;

/** Seconds between two checks of a player's tribute box. */
const TRIBUTE_LOOK = 600;

/** List of the players who have a land, by their power. */
const GRILLS = "grills";

enum List {
  Vassals = 1,
  Neighbours = 2,
  Guild = 3,
  Ranking = 4,
}

function findPerson({ players }: Player, claim: unknown) {
  const person = peopleOf(players).find(whole(claim));
  if (!person) throw new Refusal(Code.InvalidPlayer);
  return person;
}

const liegeImage = ({ players }: Player, vassal: Person) => {
  const liege = peopleOf(players).find(liegeOf(players, vassal.id));
  return encodeImage(liege ? memberOf(players, liege, broughtBy(players, vassal)).MsgWriteAll() : {});
};

const vassalsImage = ({ players }: Player, liege: number) =>
  memberList(
    vassalsOf(players, liege).map((vassal) => memberOf(players, vassal, broughtBy(players, vassal))),
  );

/** Returns the barbecues that the player is waiting for, each with the owner of its land. */
function stakesImage({ players, id }: Player) {
  const stakes = Object.entries(seeHome(players, id)?.stakes ?? {});
  const images = stakes.map(([type, stake]) => {
    const shown = new GameEntity.GameDomainBBQ();
    fillBarbecue(shown, stake, stakeState(stake));
    const owner = peopleOf(players).find(stake.owner);
    return [type, Object.assign(shown, owner && landFaceOf(owner)).MsgWriteAll()];
  });
  return encodeImage(Object.fromEntries(images));
}

function peopleIn(player: Player, list: List): Person[] {
  const { players, id } = player;
  const people = peopleOf(players);
  const self = personOf(player);
  const most = tables.LandMeatConfigData.getField(1, "neighborNumber") ?? 0;
  const found = (ids: readonly { id: number }[]) => ids.flatMap((one) => people.find(one.id) ?? []);
  if (list === List.Neighbours) {
    const near = players.around(GRILLS, self.power, MOST_PLAYERS + 1);
    const real = found(near.filter((one) => one.id !== id));
    return [
      ...nearestFirst(real, self.power).slice(0, MOST_PLAYERS),
      ...people.around(self.power, most, id),
    ].slice(0, most);
  }
  const guild = findGuild(players, self.guildId);
  const all =
    list === List.Ranking
      ? [...found(players.listed(GRILLS, most)), ...people.madeUp()]
      : found(guild ? memberIds(guild).map((member) => ({ id: member })) : []);
  return all.sort((a, b) => b.power - a.power).slice(0, most);
}

function stakeFor(player: Player, type: number) {
  const stake = seeHome(player.players, player.id)?.stakes[type];
  // This is the second of two taps: the client hasn't redrawn the land yet.
  if (!stake) throw new Refusal(Code.NotServed);
  return stake;
}

export const entries = (_player: Player, face: Face): ListEntry[] =>
  face.hasGrill ? [{ list: GRILLS, score: face.power }] : [];

/** Whether there were coins in a player's tribute box at the last check, and when that was. */
const tributes = new WeakMap<Player, { at: number; wait: boolean }>();

/**
 * Notifies the player of new tribute, because vassals pay by the hour, and a page may stay open for days.
 * After a login, the client asks by itself.
 */
function tellTribute(player: Player) {
  const before = tributes.get(player);
  if (before && seconds() - before.at < TRIBUTE_LOOK) return;
  const wait = tributeFor(player.players, player.id) > 0;
  tributes.set(player, { at: seconds(), wait });
  if (wait && before?.wait === false) tell(player, [DomainDataUpdateType.Tribute]);
}

export function settle(player: Player) {
  if (!isUnlocked(player.record, "LandMeat")) return;
  keepEnergyWithin(player);
  receiveCallers(player);
  tellTribute(player);
  const isNews = (stake: Stake) => !stake.isTold && stakeState(stake) === BBQ_state.unclaimed;
  if (!Object.values(seeHome(player.players, player.id)?.stakes ?? {}).some(isNews)) return;
  for (const stake of Object.values(openHome(player).stakes).filter(isNews)) stake.isTold = true;
  tell(player, [DomainDataUpdateType.BBQ]);
}

export const handlers: Handlers = {
  DomainQueryMain(player) {
    const { players, id } = player;
    const self = personOf(player);
    return {
      Ph: energyOf(players, id).ph,
      Self: encodeImage(memberOf(players, self, tributeFor(players, id)).MsgWriteAll()),
      Master: liegeImage(player, self),
      BBQ: stakesImage(player),
      Assist: HELPERS,
      FarmData: farmImage(players, self),
    };
  },

  DomainQueryOther(player, { PlayerUid }) {
    const { players } = player;
    const owner = findPerson(player, PlayerUid);
    return {
      Self: encodeImage(memberOf(players, owner).MsgWriteAll()),
      Master: liegeImage(player, owner),
      Slaves: vassalsImage(player, owner.id),
      FarmData: farmImage(players, owner),
      SelfFarmData: farmImage(players, personOf(player)),
      SelfBBQData: stakesImage(player),
      UnlockStatus: encodeImage(openParts(owner)),
    };
  },

  DomainQueryList(player, { Type }) {
    const list = whole(Type);
    if (!(list in List)) throw new Refusal(Code.IllegalParameter);
    if (list === List.Vassals) return { Data: vassalsImage(player, player.id) };
    return { Data: memberList(peopleIn(player, list).map((person) => memberOf(player.players, person))) };
  },

  DomainCheckPh: ({ players, id }) => energyOf(players, id),

  DomainCheckUpdate: (player) => ({ Data: pendingNews(player) || farmNews(player) }),

  /** Returns neighbors with a free barbecue of this size. */
  DomainRandomBBQ(player, { Type }) {
    checkUnlocked(player, TerritorySubFuncType.BBQ);
    const { players } = player;
    const type = whole(Type);
    const free = peopleIn(player, List.Neighbours).filter((person) => {
      const grill = grillOf(players, person);
      return grill.type === type && grillState(players, person, grill) === BBQ_state.unoccupied;
    });
    if (free.length === 0) throw new Refusal(Code.NoBarbecueFound);
    return { Domains: memberList(free.map((person) => memberOf(players, person))) };
  },

  DomainBBQClaim(player, { Type }) {
    const type = whole(Type);
    const stake = stakeFor(player, type);
    if (stakeState(stake) !== BBQ_state.unclaimed) throw new Refusal(Code.BarbecueNotDone);
    delete openHome(player).stakes[type];
    leaveGrill(player.players, stake, true);
    return { Rewards: give(player.record, [{ itemId: boxOf(stake), count: 1 }]) };
  },

  DomainBBQAbandon(player, { PlayerUid }) {
    const { stakes } = openHome(player);
    const owner = whole(PlayerUid);
    // The player may still have an older one from there, which is done.
    const isMeant = (stake: Stake) => stake.owner === owner && stakeState(stake) === BBQ_state.occupied;
    const stake = Object.values(stakes).find(isMeant);
    if (!stake) throw new Refusal(Code.NoBarbecue);
    delete stakes[stake.type];
    leaveGrill(player.players, stake, false);
    tellOwner(player, owner);
  },

  DomainDelRobBBQ(player, { Type }) {
    const type = whole(Type);
    if (stakeState(stakeFor(player, type)) === BBQ_state.robbed) delete openHome(player).stakes[type];
  },

  DomainCoinCollect(player) {
    const { players, id, record } = player;
    const coins = tributeFor(players, id);
    if (coins <= 0) throw new Refusal(Code.NoTribute);
    emptyTributeBox(players, id);
    tributes.set(player, { at: seconds(), wait: false });
    give(record, [{ itemId: COIN, count: coins }]);
    return { RealCount: coins };
  },

  DomainRelease(player, { PlayerUid }) {
    const { players, id } = player;
    const vassal = findPerson(player, PlayerUid);
    if (liegeOf(players, vassal.id) !== id) throw new Refusal(Code.NotServed);
    bind(players, vassal, 0);
    if (vassal.player) reportTo(vassal.player, DomainReportType.Released, id);
  },
};
