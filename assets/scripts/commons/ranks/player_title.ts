import { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { outlined } from "#kit/text";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataDecorate, NO_TITLE_ID } from "./gamedata_decorate";

const TEXT_NODE_NAME = "words";
/** Space before and after the text of a ribbon, and its font size, as fractions of the ribbon's height. */
const RIBBON_SCALES = { before: 1.04, after: 0.52, fontSize: 0.45 };
const MIN_FONT_SIZE = 18;

/** Shows a title, scaled down to fit `maxWidth`. Returns false if the player has none. */
export function showTitle(ribbon: Sprite, title: number | undefined, maxWidth = Number.POSITIVE_INFINITY) {
  const isWorn = Boolean(title) && title !== NO_TITLE_ID;
  if (isWorn) {
    drawTitle(ribbon, title as number);
    ribbon.node.scale = Math.min(1, maxWidth / ribbon.node.width);
  } else GF.setSpriteFrame(ribbon, undefined);
  const textNode = ribbon.node.getChildByName(TEXT_NODE_NAME);
  if (textNode) textNode.active = isWorn;
  return isWorn;
}

/** Draws a ribbon as long as its text. */
export function drawTitle(ribbon: Sprite, title: number) {
  const { node } = ribbon;
  const { height } = node;
  const textNode = node.getChildByName(TEXT_NODE_NAME) ?? node.addChild(new Node(TEXT_NODE_NAME));
  const label = textNode.getComponent(Label) ?? textNode.addComponent(Label);
  label.style = outlined(Math.max(MIN_FONT_SIZE, Math.round(RIBBON_SCALES.fontSize * height)));
  label.text = ConfigLoad.ItemConfigData.getItemInfo(title)?.name ?? "";
  label.measure();
  ribbon.mode = "sliced";
  GF.setTexture(ribbon, GameDataDecorate.getImagePath(title));
  node.width = textNode.width + (RIBBON_SCALES.before + RIBBON_SCALES.after) * height;
  textNode.setPosition(
    node.box.x + RIBBON_SCALES.before * height + textNode.width / 2,
    node.box.y + height / 2,
  );
}

/** The title to show. The player's own is read locally, because the server's list may be out of date. */
export const getShownTitle = ({ playerId, title }: { playerId: number; title?: number }) =>
  (playerId === UserInfo.playerId && Number(UserInfo.chatTitle)) || title;
