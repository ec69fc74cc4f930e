import { component } from "#engine/component";
import { curtain } from "#engine/curtain";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { neighbour } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure, ownFigures } from "#scripts/commons/heroes/gloop_figure";
import type { GameGuildMember } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { writeName } from "#scripts/global/widgets/write_name";
import { GuildManager } from "./gamedata_guild";

const USUAL_GLOOP = 19010011;
const ROOM = { width: 190, height: 170 };
const LARGEST = 1.05;

const playersGloop = () => GameDataRole.getBattleRole()?.ID ?? USUAL_GLOOP;

const looksOf = ({ GloopId, UsingFashion }: GameGuildMember) =>
  GameDataRole.getViewRoleId(GloopId || USUAL_GLOOP, UsingFashion);

/** Paths of the figures and wings with which the player and these members will be shown. */
export const figuresOf = (members: readonly GameGuildMember[]) => [
  ...ownFigures(playersGloop()),
  ...members.flatMap((member) => [
    GameDataRole.getRoleSpinePath(looksOf(member)) ?? "",
    neighbour("GameDataWing").wingPath(member.WingGroupId, member.SeniorWingId),
  ]),
];

/** A member on the guild's page, with a speech bubble. */
@component("guild_stand")
export class GuildStand extends BaseComponent {
  @ncg({ path: "spine", type: "Skeleton" }) figure: Skeleton;
  @ncg({ path: "wing", type: "Skeleton" }) wing: Skeleton;
  @ncg({ path: "g_name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "popbg.talk", type: "Label" }) talk: Label;
  @ncg({ list: ["g_name", "popbg"] }) signs: Node[];
  /** Name of the member whose text is shown, kept until the page closes. */
  private speaker = "";

  override onDisable() {
    super.onDisable();
    this.speaker = "";
  }

  /** Moves the name and the speech bubble into this layer, in front of everyone's wings. */
  liftSigns(layer: Node) {
    for (const sign of this.signs) sign.moveTo(layer);
  }

  leave() {
    for (const node of [this.node, ...this.signs]) node.active = false;
  }

  showPlayer() {
    this.initParse();
    const gloopId = playersGloop();
    neighbour("GameDataWing").setWingSpine(this.wing, gloopId);
    this.show(GameDataRole.getSelfViewRoleId(gloopId), UserInfo.userName);
  }

  showMember(member: GameGuildMember) {
    const { WingGroupId, SeniorWingId, Name } = member;
    this.initParse();
    neighbour("GameDataWing").setOhterPlayerWingSpine(this.wing, WingGroupId, SeniorWingId);
    this.show(looksOf(member), Name);
  }

  private show(view: number, name: string) {
    for (const node of [this.node, ...this.signs]) node.active = true;
    fitFigure(this.figure, view, ROOM, LARGEST);
    if (name === this.speaker) return;
    this.speaker = name;
    curtain.lowerPart(this.node);
    writeName(this.nameLabel, GuildManager.formatName(name));
    const lines = Object.keys(ConfigLoad.GuildDialogueConfigData.getAll()).length;
    const line = 1 + Math.floor(Math.random() * lines);
    this.talk.text = ConfigLoad.GuildDialogueConfigData.getField(line, "Dialogue") ?? "";
  }
}
