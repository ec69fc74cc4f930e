import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { visiblePart } from "#scripts/game_data/rules/names";
import { pay } from "../bag";
import type { Handlers } from "../handler";
import { peopleOf } from "../inhabitants/people";
import { GEM } from "../items";
import { safePicture } from "../pictures";
import type { Player } from "../player";
import { Code, oneOf, Refusal, text, whole } from "../refusal";
import { setting } from "../tables";

/** Settings that clients store here: whether to show the VIP level, the language, and the entry point. */
const CLIENT_SETTINGS = [3001, 3002, 3003];

/** Names that clients use for the game itself when it writes to players: "i18n_12667" in every language. */
const OF_THE_GAME = /^(system|系[统統]|sistema)$/i;

const LONGEST_GUIDE = 10_000;

/** Characters that end a line, or control a terminal. */
const COMMANDS = /[\p{Cc}\u2028\u2029]/u;

function rename({ record }: Player, wanted: string) {
  const nick = wanted.trim();
  if (OF_THE_GAME.test(nick.replace(/[^\p{L}\p{N}]/gu, ""))) throw new Refusal(Code.ForbiddenWords);
  const longest = setting(8000014);
  const isLegible = visiblePart(nick) !== "" && !COMMANDS.test(nick);
  if (!isLegible || [...nick].length > longest) throw new Refusal(Code.IllegalParameter);
  const { UgcManager, StringPropMgr } = record;
  const isFree = UgcManager.editNickCnt === 0;
  if (!isFree) pay(record, [{ itemId: GEM, count: setting(10023) }]);
  UgcManager.editNickCnt += 1;
  StringPropMgr.nick = nick;
}

export const handlers: Handlers = {
  SetStringProp(player, { PropList }) {
    if (typeof PropList !== "object" || PropList === null) throw new Refusal(Code.IllegalParameter);
    const { nick, image_url } = PropList as Record<string, unknown>;
    const picture = image_url === undefined ? undefined : safePicture(text(image_url, 500));
    // The new name may be refused, and then nothing may change.
    if (nick !== undefined) rename(player, text(nick));
    if (picture !== undefined) player.record.StringPropMgr.image_url = picture;
  },

  GetFpInfo({ players }, { TargetUid }) {
    const target = peopleOf(players).find(whole(TargetUid));
    if (!target) throw new Refusal(Code.InvalidPlayer);
    return { Data: target.power };
  },

  VipFlag: () => ({ Mark: 0, Open: 1 }),

  PersistClientSet({ record }, claims) {
    const key = oneOf(CLIENT_SETTINGS, claims.type);
    const item = new GameEntity.PersistItem();
    item.CurrValue = whole(claims.intData ?? 0);
    item.CurrString = text(claims.strData ?? "");
    item.LastChange = clock.now();
    record.PersistDataManager.add(key, item);
    return { intData: item.CurrValue, strData: item.CurrString };
  },

  Synchronization_Guide({ record }, { ID, Data }) {
    // Read both first, because a refused request must not change anything.
    const step = { ID: whole(ID), Data: text(Data, LONGEST_GUIDE) };
    Object.assign(record.GuideMgr, step);
  },
};
