import { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { outlined } from "#kit/text";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/facts/global_functions";
import { GameDataDecorate, NO_TITLE } from "./gamedata_decorate";

const WORDS = "words";
/** What stands before and behind the words of a ribbon, and how high they are, as shares of its height. */
const RIBBON = { before: 1.04, behind: 0.52, letters: 0.45 };
/** Smaller letters are hard to read. */
const SMALLEST = 18;

/** False for somebody without a title. One that is longer than its room shrinks. */
export function showTitle(ribbon: Sprite, title: number | undefined, room = Number.POSITIVE_INFINITY) {
  const isWorn = Boolean(title) && title !== NO_TITLE;
  if (isWorn) {
    drawTitle(ribbon, title as number);
    ribbon.node.scale = Math.min(1, room / ribbon.node.width);
  } else GF.setSpriteFrame(ribbon, undefined);
  const words = ribbon.node.getChildByName(WORDS);
  if (words) words.active = isWorn;
  return isWorn;
}

/** A ribbon as long as its words. */
export function drawTitle(ribbon: Sprite, title: number) {
  const { node } = ribbon;
  const { height } = node;
  const words = node.getChildByName(WORDS) ?? node.addChild(new Node(WORDS));
  const label = words.getComponent(Label) ?? words.addComponent(Label);
  label.style = outlined(Math.max(SMALLEST, Math.round(RIBBON.letters * height)));
  label.text = ConfigLoad.ItemConfigData.getItemInfo(title)?.name ?? "";
  label.measure();
  ribbon.mode = "sliced";
  GF.setTexture(ribbon, GameDataDecorate.pictureOf(title));
  node.width = words.width + (RIBBON.before + RIBBON.behind) * height;
  words.setPosition(node.box.x + RIBBON.before * height + words.width / 2, node.box.y + height / 2);
}

/** The player's own title may have changed since others were told of it. */
export const titleOf = ({ playerId, title }: { playerId: number; title?: number }) =>
  (playerId === UserInfo.playerId && Number(UserInfo.chatTitle)) || title;
