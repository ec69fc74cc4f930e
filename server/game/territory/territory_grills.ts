import { clock } from "#engine/clock";
import { TIME_ONE_HOUR_SEC, TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getMidnightBefore, getNowInSeconds } from "../days";
import { getPlayerDirectory, isInhabitant, type Person } from "../inhabitants/player_directory";
import { createSeededRandom, pickRandomWith } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { pickByWeight } from "../random";
import { tables } from "../tables";
import { editHome, hasGrill, readHome } from "./territory_homes";
import type { Grill, OwnBarbecue } from "./territory_store";

/*
 * The barbecues. Several times a day, fresh meat is delivered to every grill that isn't in use. One person
 * can take the grill, and eats the meat when it is done, unless someone else drives them away.
 */

/** Share of the inhabitants' grills that another inhabitant takes. */
const TAKEN_SHARE = 0.45;
/** Maximum number of milliseconds between a delivery and the moment when an inhabitant takes the grill. */
const MAX_GUEST_DELAY_MS = 30 * TIME_ONE_MIN_MSEC;
/** Number of inhabitants of about the owner's strength from which the guest is chosen. */
const GUEST_CANDIDATES = 6;

const getTypeRow = (type: number) =>
  tables.LandMeatTypeConfigData.getOne(type) as TableRow<"LandMeatTypeConfigData">;

/** Returns when the last fresh meat came, and when the next will come, in milliseconds. */
export function getDeliveryTimes() {
  const hours = (tables.LandMeatConfigData.getField(1, "refreshTime") ?? "0").split(",").map(Number);
  const midnight = getMidnightBefore(getNowInSeconds());
  const times = [(hours.at(-1) ?? 0) - 24, ...hours, hours[0] + 24].map(
    (hour) => 1000 * (midnight + hour * TIME_ONE_HOUR_SEC),
  );
  const next = times.findIndex((time) => time > clock.now());
  return { last: times[next - 1], next: times[next] };
}

const getGrills = ({ shared }: Players) => shared.getCollection("grills");

/** Returns what is on a person's grill now. */
export function getGrill(players: Players, owner: Person): Grill {
  const delivered = getDeliveryTimes().last;
  const stored = getGrills(players).read(owner.id);
  if (stored && (stored.until > clock.now() || stored.from >= delivered)) return stored;
  const random = createSeededRandom("grill", owner.id, delivered);
  const types = Object.values(tables.LandMeatTypeConfigData.getAll());
  const { ID: type, holdTime } = pickByWeight(types, ({ refreshWeight }) => refreshWeight, random);
  const grade = Math.floor(random() * holdTime.length);
  const grill = { type, grade, holder: 0, from: delivered, until: 0 };
  if (!isInhabitant(owner.id) || random() > TAKEN_SHARE) return grill;
  const from = delivered + random() * MAX_GUEST_DELAY_MS;
  if (from > clock.now()) return grill;
  const others = getPlayerDirectory(players).selectInhabitantsNear(owner.power, GUEST_CANDIDATES, owner.id);
  const occupant = pickRandomWith(
    random,
    others.filter(({ id }) => id !== owner.id),
  );
  return { ...grill, holder: occupant.id, from, until: from + 1000 * holdTime[grade] };
}

/**
 * Returns a grill's state. When a barbecue is done, it waits for the player who took the grill. An inhabitant
 * eats it immediately.
 */
export function getGrillState(players: Players, owner: Person, { type, holder, until, isEaten }: Grill) {
  if (!hasGrill(owner)) return BBQ_state.uninit;
  if (isEaten) return BBQ_state.empty;
  if (!holder) return BBQ_state.unoccupied;
  if (until > clock.now()) return BBQ_state.occupied;
  return readHome(players, holder)?.stakes[type]?.owner === owner.id ? BBQ_state.unclaimed : BBQ_state.empty;
}

export function getOwnBarbecueState({ until, robbedBy }: OwnBarbecue) {
  if (robbedBy) return BBQ_state.robbed;
  return until > clock.now() ? BBQ_state.occupied : BBQ_state.unclaimed;
}

/** Gives a grill to another person. A player who held it before is marked as robbed. */
export function takeGrill(players: Players, owner: Person, by: Person) {
  const { type, grade, holder } = getGrill(players, owner);
  const now = clock.now();
  const grill: Grill = {
    type,
    grade,
    holder: by.id,
    from: now,
    until: now + 1000 * getTypeRow(type).holdTime[grade],
  };
  const robbed = players.get(holder);
  const robbedBarbecue = robbed && editHome(robbed).stakes[type];
  if (robbedBarbecue?.owner === owner.id) robbedBarbecue.robbedBy = by.id;
  getGrills(players).put(owner.id, grill);
  if (by.player) editHome(by.player).stakes[type] = { ...grill, owner: owner.id };
}

/** Frees a grill for the next person, or marks its meat as eaten. */
export function leaveGrill(
  players: Players,
  { owner, type, grade, from, until }: OwnBarbecue,
  isEaten: boolean,
) {
  // Do nothing if the grill has been taken again since, with fresh meat.
  if (getGrills(players).read(owner)?.from !== from) return;
  getGrills(players).put(owner, { type, grade, from, until: isEaten ? until : 0, holder: 0, isEaten });
}

export const getBoxId = ({ type, grade }: Grill) => getTypeRow(type).boxID[grade];
