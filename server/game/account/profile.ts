import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { getVisiblePart } from "#scripts/game_data/rules/names";
import { pay } from "../bag";
import type { Handlers } from "../handler";
import { getSafeImage } from "../image_address";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import { GEM_ID } from "../items";
import type { Player } from "../player";
import { Code, RequestError, requireInteger, requireOneOf, requireText } from "../request_error";
import { getSetting } from "../tables";

/**
 * Keys of the settings that clients store in the record: whether to show the VIP level, the language, and
 * from where the game was opened.
 */
const CLIENT_SETTING_KEYS = [3001, 3002, 3003];

/**
 * Names under which the chat shows messages of the game itself: the text "i18n_12667" in every language. No
 * player may use them.
 */
const SYSTEM_NAMES = /^(system|系[统統]|sistema)$/i;

const MAX_GUIDE_LENGTH = 10_000;

/** Characters that end a line, or control a terminal. */
const CONTROL_CHARACTERS = /[\p{Cc}\u2028\u2029]/u;

function rename({ record }: Player, newName: string) {
  const nick = newName.trim();
  if (SYSTEM_NAMES.test(nick.replace(/[^\p{L}\p{N}]/gu, ""))) throw new RequestError(Code.ForbiddenWords);
  const maxLength = getSetting(8000014);
  const isLegible = getVisiblePart(nick) !== "" && !CONTROL_CHARACTERS.test(nick);
  if (!isLegible || [...nick].length > maxLength) throw new RequestError(Code.IllegalParameter);
  const { UgcManager, StringPropMgr } = record;
  const isFree = UgcManager.editNickCnt === 0;
  if (!isFree) pay(record, [{ itemId: GEM_ID, count: getSetting(10023) }]);
  UgcManager.editNickCnt += 1;
  StringPropMgr.nick = nick;
}

export const handlers: Handlers = {
  SetStringProp(player, { PropList }) {
    if (typeof PropList !== "object" || PropList === null) throw new RequestError(Code.IllegalParameter);
    const { nick, image_url } = PropList as Record<string, unknown>;
    const imageUrl = image_url === undefined ? undefined : getSafeImage(requireText(image_url, 500));
    // Rename first: if the new name is refused, nothing may change.
    if (nick !== undefined) rename(player, requireText(nick));
    if (imageUrl !== undefined) player.record.StringPropMgr.image_url = imageUrl;
  },

  GetFpInfo({ players }, { TargetUid }) {
    const target = getPlayerDirectory(players).find(requireInteger(TargetUid));
    if (!target) throw new RequestError(Code.InvalidPlayer);
    return { Data: target.power };
  },

  VipFlag: () => ({ Mark: 0, Open: 1 }),

  PersistClientSet({ record }, fields) {
    const key = requireOneOf(CLIENT_SETTING_KEYS, fields.type);
    const item = new GameEntity.PersistItem();
    item.CurrValue = requireInteger(fields.intData ?? 0);
    item.CurrString = requireText(fields.strData ?? "");
    item.LastChange = clock.now();
    record.PersistDataManager.add(key, item);
    return { intData: item.CurrValue, strData: item.CurrString };
  },

  Synchronization_Guide({ record }, { ID, Data }) {
    // Read both values first, because a refused request must not change anything.
    const step = { ID: requireInteger(ID), Data: requireText(Data, MAX_GUIDE_LENGTH) };
    Object.assign(record.GuideMgr, step);
  },
};
