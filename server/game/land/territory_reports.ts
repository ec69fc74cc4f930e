import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import type { Handlers } from "../handler";
import { peopleOf } from "../inhabitants/people";
import type { Player } from "../player";
import { whole } from "../refusal";
import { landFaceOf } from "./territory_faces";
import { openHome, seeHome } from "./territory_homes";
import { fightOf } from "./territory_replays";

/** The one that is opened brings its fight along. */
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
    // Whoever has a gloop here has fought, and that can be watched. His whole line-up would cost a record each.
    if (fight && person) report.GloopIds.add(0, person.face.leader.gloop);
    if (fight && ID === opened) report.Content = fight;
    return [ID, report.MsgWriteAll()];
  });
  return encodeImage(Object.fromEntries(images));
}

/** Report 0 stands for all of them. */
const isMeant = (claim: unknown) => (report: { id: number }) => !whole(claim) || report.id === whole(claim);

export const handlers: Handlers = {
  DomainQueryReports: (player) => ({ Data: reportsImage(player) }),

  DomainReportRead(player, { ReportId }) {
    for (const report of openHome(player).reports.filter(isMeant(ReportId))) report.isRead = true;
    return { Data: reportsImage(player, whole(ReportId)) };
  },

  /** All at once go only those that the player has read. */
  DomainReportDel(player, { ReportId }) {
    const home = openHome(player);
    const isGone = isMeant(ReportId);
    home.reports = home.reports.filter((report) => !isGone(report) || (!whole(ReportId) && !report.isRead));
    return { Data: reportsImage(player) };
  },
};
