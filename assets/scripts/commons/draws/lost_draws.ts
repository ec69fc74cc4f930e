import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { GamePlayer } from "#scripts/entity/game_player";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { inTurn } from "#scripts/global/windows/turns";
import { paidRequests } from "#scripts/protocol/ask";
import type { MessageName } from "#scripts/protocol/client_protocols";

const sum = <Item>(items: Iterable<Item>, count: (item: Item) => number) =>
  [...items].reduce((total, item) => total + count(item), 0);

const cardsDrawn = ({ DrawManager }: GamePlayer) =>
  sum(DrawManager.values(), ({ drawCardCount }) => drawCardCount);

/** More than the draws that a box has before it is filled again. */
const FULL_BOX = 10_000;

/** What each kind of draw raises in the record, and nothing else does. */
const counters: { [Name in MessageName]?: (record: GamePlayer) => number } = {
  Draw_Card: cardsDrawn,
  ADSGetReward: cardsDrawn,
  RoleDraw: ({ RoleDrawManager }) => RoleDrawManager.Count,
  LegendBlopDraw: ({ LegendGloopDrawManager }) => LegendGloopDrawManager.Count,
  GloopDrawCard: ({ GameGloopDrawManager }) =>
    sum(GameGloopDrawManager.values(), ({ resetCount, DrawCnt }) => FULL_BOX * resetCount + DrawCnt),
  Blop_Awaken_Summon: ({ BlopAwakeningMgr }) =>
    sum(BlopAwakeningMgr.values(), ({ SummonCount }) => SummonCount),
  WingDraw: ({ WingsManager }) => WingsManager.WingsDraw.Count,
  ArtifactDraw: ({ ArtifactManager }) => ArtifactManager.ArtifactExtra.Count,
  // It uses up what the others have saved for it.
  ArtifactExtraReward: ({ ArtifactManager }) => -ArtifactManager.ArtifactExtra.Count,
  BaoKuDraw: ({ ActivityManager }) => ActivityManager.BaoKuActManager.ConsumeItemCnt,
  LinkageCardDraw: ({ LinkageCardMgr }) => sum(LinkageCardMgr.BagManager.values(), ({ Count }) => Count),
};

const names = Object.keys(counters) as MessageName[];
const countOf = (name: MessageName) => counters[name]?.(GameDataPlayer.getGamePlayer()) ?? 0;

/** Draws without an answer, and what was counted before them. */
const lost = new Map<MessageName, number>();

/** Nobody but the record knows what became of a draw when the line broke. */
function onLogin() {
  const hasCounted = [...lost].some(([name, before]) => countOf(name) > before);
  lost.clear();
  if (hasCounted) inTurn("news", () => GF.msgBox({ title: "i18n_3", content: "i18n_31100003" }));
}

Notifier.listen(FrameEvent.ANSWER_LOST, (name) => void (name in counters && lost.set(name, countOf(name))));
for (const name of names) paidRequests.add(name);
Notifier.listen(GameEventType.GAME_PLAYER_INIT, onLogin);
