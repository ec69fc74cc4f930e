import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { countItem, requireGloop } from "../bag";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger, requireRow } from "../request_error";
import { tables } from "../tables";

/** Fields for the worn decorations, by type. */
const fieldByType = { 1: "UsingAvatar", 2: "UsingTitle", 3: "UsingBubble" } as const;

const getRows = () => Object.values(tables.DecorationConfigData.getAll());

/**
 * Moves new decorations out of the bag, and takes off expired ones. Another copy of a decoration extends its
 * duration.
 */
export function settle({ record }: Player) {
  for (const { ID, time } of getRows()) {
    const count = countItem(record, ID);
    if (count <= 0) continue;
    record.BagManager.remove(ID);
    const owned = record.DecorateManager.Stats.getOrCreate(ID, { ID });
    owned.IsNew = 1;
    owned.ExpireAt = time > 0 ? Math.max(clock.now(), owned.ExpireAt) + count * time * TIME_ONE_DAY_MSEC : 0;
  }
  takeOffExpiredDecorations(record);
}

function takeOffExpiredDecorations(record: GamePlayer) {
  const { DecorateManager } = record;
  for (const { ID, type, isDefault } of getRows()) {
    const field = fieldByType[type as keyof typeof fieldByType];
    if (DecorateManager[field] === ID && !isDefault && !isOwned(record, ID)) DecorateManager[field] = 0;
  }
}

function isOwned({ DecorateManager }: GamePlayer, id: number) {
  const owned = DecorateManager.Stats.get(id);
  return owned !== undefined && (owned.ExpireAt <= 0 || owned.ExpireAt > clock.now());
}

export const handlers: Handlers = {
  UseDecorate({ record }, { Id }) {
    const row = requireRow(tables.DecorationConfigData, Id);
    if (!row.isDefault && !isOwned(record, row.ID)) throw new RequestError(Code.NotServed);
    record.DecorateManager[fieldByType[row.type as keyof typeof fieldByType]] = row.ID;
  },

  ClickDecorate({ record }, { Id }) {
    const owned = record.DecorateManager.Stats.get(requireInteger(Id));
    if (!owned) throw new RequestError(Code.NotServed);
    owned.IsNew = 0;
  },

  UseGloopAvatar({ record }, { GloopId }) {
    record.StringPropMgr.gloop_image = String(requireGloop(record, GloopId).ID);
  },
};
