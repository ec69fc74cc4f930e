import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import type { Handlers } from "../handler";
import { peopleOf } from "../inhabitants/people";
import type { Player } from "../player";
import { whole } from "../refusal";
import { landFaceOf } from "./territory_faces";
import { openHome, seeHome } from "./territory_homes";
import { fightOf } from "./territory_replays";

/** Encodes the player's reports. The one with the ID `opened` includes its fight. */
function reportsImage(player: Player, opened = 0) {
  const { players, id } = player;
  const images = (seeHome(players, id)?.reports ?? []).map(({ id: ID, type, at, other, isRead }) => {
    const person = peopleOf(players).find(other);
    const report = Object.assign(new GameEntity.GameDomainReport(), person && landFaceOf(person), {
      ID,
      Type: type,
      ReportTime: at,
      Read: Number(isRead),
    });
    const fight = fightOf(player, ID);
    // A gloop means that there was a fight, which can be watched. A whole line-up would cost a record.
    if (fight && person) report.GloopIds.add(0, person.face.leader.gloop);
    if (fight && ID === opened) report.Content = fight;
    return [ID, report.MsgWriteAll()];
  });
  return encodeImage(Object.fromEntries(images));
}

/** 0 stands for all reports. */
const isMeant = (claim: unknown) => (report: { id: number }) => !whole(claim) || report.id === whole(claim);

export const handlers: Handlers = {
  DomainQueryReports: (player) => ({ Data: reportsImage(player) }),

  DomainReportRead(player, { ReportId }) {
    for (const report of openHome(player).reports.filter(isMeant(ReportId))) report.isRead = true;
    return { Data: reportsImage(player, whole(ReportId)) };
  },

  /** If all are to be deleted, unread ones stay. */
  DomainReportDel(player, { ReportId }) {
    const home = openHome(player);
    const isGone = isMeant(ReportId);
    home.reports = home.reports.filter((report) => !isGone(report) || (!whole(ReportId) && !report.isRead));
    return { Data: reportsImage(player) };
  },
};
