import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { GuildBossChallengeRecord } from "#scripts/entity/guild_boss_records";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { showMemberAvatar } from "./guild_display";

/** A member's damage to the boss, with their rank. */
@component("guild_boss_main_cell")
export class GuildBossMainCell extends CommonTableCell {
  @ncg({ list: "rank[1-3]" }) medals: Node[];
  @ncg("rank:lab") rankLabel: Label;
  @ncg("info") info: Node;
  @ncg("info.head") head: Node;
  @ncg("info.name:lab") nameLabel: Label;
  @ncg("info.fp:lab") powerLabel: Label;
  @ncg("info.damage:lab") damage: Label;
  @ncg("none") none: Node;

  override updateView(index: number, record: GuildBossChallengeRecord) {
    this.refreshView(record, index);
  }

  /** Shows a member's damage. `record` is undefined if the player hasn't fought the boss yet. */
  refreshView(record: GuildBossChallengeRecord | undefined, index: number) {
    this.initParse();
    this.info.active = record !== undefined;
    this.none.active = record === undefined;
    for (const [slot, medal] of this.medals.entries()) medal.active = Boolean(record) && slot === index;
    this.rankLabel.text = record && index >= this.medals.length ? `${index + 1}` : "";
    if (!record) return;
    const { PlayerUid, GloopImage, PlayerImageUrl: ImageUrl, UsingAvatar } = record;
    showMemberAvatar(this.head, { PlayerUid, GloopImage, ImageUrl, UsingAvatar }, 0.7);
    setNameText(this.nameLabel, record.PlayerName);
    this.powerLabel.text = Util.formatNumber(record.PlayerFp);
    this.damage.text = Util.formatNumber(record.ChallengeDamage);
  }
}
