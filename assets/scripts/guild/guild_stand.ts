import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure, getOwnFigurePaths } from "#scripts/commons/heroes/gloop_figure";
import type { GameGuildMember } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { setNameText } from "#scripts/global/widgets/name_text";
import { GuildManager } from "./gamedata_guild";

const DEFAULT_GLOOP_ID = 19010011;
const MAX_SIZE = { width: 190, height: 170 };
const MAX_SCALE = 1.05;

const getOwnGloopId = () => GameDataRole.getBattleRole()?.ID ?? DEFAULT_GLOOP_ID;

const getMemberViewId = ({ GloopId, UsingFashion }: GameGuildMember) =>
  GameDataRole.getViewRoleId(GloopId || DEFAULT_GLOOP_ID, UsingFashion);

/** Paths of the figures and wings needed to show the player and these members. */
export const getFigurePaths = (members: readonly GameGuildMember[]) => [
  ...getOwnFigurePaths(getOwnGloopId()),
  ...members.flatMap((member) => [
    GameDataRole.getRoleSpinePath(getMemberViewId(member)) ?? "",
    getFeature("GameDataWing").getWingPath(member.WingGroupId, member.SeniorWingId),
  ]),
];

/** A member on the guild's page, with a speech bubble. */
@component("guild_stand")
export class GuildStand extends BaseComponent {
  @ncg({ path: "spine", type: "Skeleton" }) figure: Skeleton;
  @ncg({ path: "wing", type: "Skeleton" }) wing: Skeleton;
  @ncg({ path: "g_name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "popbg.talk", type: "Label" }) talkLabel: Label;
  @ncg({ list: ["g_name", "popbg"] }) labels: Node[];
  /** Name of the shown member. The speech bubble keeps its text until this changes or the page closes. */
  private shownName = "";

  override onDisable() {
    super.onDisable();
    this.shownName = "";
  }

  /** Moves the name and the speech bubble into this layer, in front of everyone's wings. */
  moveLabelsTo(layer: Node) {
    for (const label of this.labels) label.moveToParent(layer);
  }

  hide() {
    for (const node of [this.node, ...this.labels]) node.active = false;
  }

  showPlayer() {
    this.initParse();
    const gloopId = getOwnGloopId();
    getFeature("GameDataWing").setWingSpine(this.wing, gloopId);
    this.show(GameDataRole.getSelfViewRoleId(gloopId), UserInfo.userName);
  }

  showMember(member: GameGuildMember) {
    const { WingGroupId, SeniorWingId, Name } = member;
    this.initParse();
    getFeature("GameDataWing").setOhterPlayerWingSpine(this.wing, WingGroupId, SeniorWingId);
    this.show(getMemberViewId(member), Name);
  }

  private show(viewId: number, name: string) {
    for (const node of [this.node, ...this.labels]) node.active = true;
    fitFigure(this.figure, viewId, MAX_SIZE, MAX_SCALE);
    if (name === this.shownName) return;
    this.shownName = name;
    screenReveal.hidePartUntilLoaded(this.node);
    setNameText(this.nameLabel, GuildManager.formatName(name));
    const lineCount = Object.keys(ConfigLoad.GuildDialogueConfigData.getAll()).length;
    const lineId = 1 + Math.floor(Math.random() * lineCount);
    this.talkLabel.text = ConfigLoad.GuildDialogueConfigData.getField(lineId, "Dialogue") ?? "";
  }
}
