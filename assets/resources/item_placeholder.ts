import { assets } from "#engine/assets/assets";

/** Returns a placeholder for an item without an image: a question mark on the tile of its quality. */
export async function createItemPlaceholder(path: string): Promise<string | undefined> {
  const item = path.match(/^images\/item\/item_(\d+)$/)?.[1];
  if (!item) return undefined;
  const tile = await assets.loadSvg(`images/item/quality_${getQuality(Number(item))}`);
  const questionMark = await assets.loadSvg("images/icon/question");
  return `<svg xmlns="http://www.w3.org/2000/svg" width="112" height="112" viewBox="0 0 112 112">
${getSvgContent(tile)}<g transform="translate(20 18) scale(0.72)">${getSvgContent(questionMark)}</g></svg>`;
}

function getSvgContent(svg = "") {
  return svg.slice(svg.indexOf(">", svg.indexOf("<svg")) + 1, svg.lastIndexOf("</svg>"));
}

function getQuality(item: number): number {
  const [columns, ...rows] = (assets.get("ClientConfig/ItemConfigData", "json")?.json ?? [[]]) as [
    string[],
    ...unknown[][],
  ];
  return Number(rows.find(([id]) => id === item)?.[columns.indexOf("quality")] ?? 1);
}
